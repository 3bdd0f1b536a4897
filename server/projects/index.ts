/** Projects, their groups, and the budgets by which they are held. */
import './budgets'
import './demo'
import './groups'
import './projects'
import './use'

export { projectGroups, projects } from './records'
export { checkBudget, keepToBudget } from './spending'

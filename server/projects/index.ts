/** Projects, project groups and budgets. */
import './budgets'
import './demo'
import './groups'
import './projects'
import './use'

export { projectGroups, projects } from './records'
export { checkBudget, keepToBudget } from './spending'

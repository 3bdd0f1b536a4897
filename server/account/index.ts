import './organisation'
import './approvals'
import './messages'
import './matters'
import './personal'

export { colleague, MAY_SET_ROLES, setPerson } from './organisation'
export { entry } from './signIn'

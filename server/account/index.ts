import './organisation'
import './approvals'
import './messages'
import './matters'
import './personal'

export { entry } from './signIn'

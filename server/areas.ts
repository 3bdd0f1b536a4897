/** The business areas, in the order in which their demo data builds on each other. */
import './account'
import './organisation'
import './approvals'
import './messages'
import './matters'
import './personal'
import './masterdata'

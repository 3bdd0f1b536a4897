/** Advances, and the payment of whatever the company owes. */
import './lists'
import './onContract'
import './save'
import './views'
import './demo'

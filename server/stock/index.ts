/** Stock documents at the hands of users, what lies in the warehouses, and what has moved. */
import './save'
import './states'
import './views'
import './onHand'
import './movements'
import './corrections'
import './demo'

/** Operations of the app for stock documents, stock on hand and movements. */
import './save'
import './states'
import './views'
import './onHand'
import './movements'
import './corrections'
import './demo'

/** Advances (loans, deposits, prepayments and others) and payment orders. */
import './lists'
import './onContract'
import './save'
import './views'
import './demo'

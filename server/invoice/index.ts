/** Applications for invoices to customers, and the invoices issued on them. */
import './applications'
import './registration'
import './demo'

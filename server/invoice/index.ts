/** Invoice applications for customers, and the registration of the issued invoices. */
import './applications'
import './registration'
import './demo'

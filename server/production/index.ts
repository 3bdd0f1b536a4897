/** Procedures, bills of materials, orders, and the work that is booked on them. */
import './procedures'
import './bills'
import './orders'
import './batch'
import './bookings'
import './wages'
import './demo'

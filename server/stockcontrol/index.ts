/** Transfers between warehouses and projects, stock counts, and assembly orders. */
import './transfers'
import './locks'
import './checks'
import './assemblies'
import './demo'
import './demoOrders'

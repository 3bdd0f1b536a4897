/** Transfers between warehouses and projects, counts of what is there, and goods that become other goods. */
import './transfers'
import './locks'
import './checks'
import './assemblies'
import './demo'
import './demoOrders'

/** Transfers between warehouses and projects. */
import './transfers'
import './demo'

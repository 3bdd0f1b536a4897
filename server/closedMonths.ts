import { demoData } from './core'
import { closeAllBut } from './funds'

/** Closes all months except the last 6. Must run after all demo documents have been created, since closed months refuse them. */
demoData((company) => closeAllBut(company, 6))

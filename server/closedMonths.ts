import { demoData } from './core'
import { closeAllBut } from './funds'

/** Closes all but the last 6 months. Must run after the demo documents of these months have been created. */
demoData((company) => closeAllBut(company, 6))

import { demoData } from './core'
import { closeAllBut } from './funds'

/** Closes all but the last 6 months, after the areas above have created demo documents in them. */
demoData((company) => closeAllBut(company, 6))

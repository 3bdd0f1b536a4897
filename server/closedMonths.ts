import { demoData } from './core'
import { closeAllBut } from './funds'

/** The older months are closed once everything in them is written. */
demoData((company) => closeAllBut(company, 6))

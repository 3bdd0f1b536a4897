/** The business areas, in the order in which their demo data builds on each other. */
import './account'

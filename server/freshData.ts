import { begin } from './account/companies'
// Whole and first, so that the areas fill in their demo data in the same order whatever a test imports.
import './app'

begin()

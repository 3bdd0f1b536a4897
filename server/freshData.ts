import { vi } from 'vitest'
import { resetData } from './account/companies'
// Import the whole app first, so that the areas create their demo data in the same order in all tests.
import './app'

// `TODAY=2026-03-31` runs the tests as if on that day, to check that they do not depend on the date.
if (process.env.TODAY) vi.useFakeTimers({ now: new Date(`${process.env.TODAY}T10:30:00`), toFake: ['Date'] })

resetData()

import { vi } from 'vitest'
import { begin } from './account/companies'
// Whole and first, so that the areas fill in their demo data in the same order whatever a test imports.
import './app'

// Tests hold on any day, and this shows it.
if (process.env.TODAY) vi.useFakeTimers({ now: new Date(`${process.env.TODAY}T10:30:00`), toFake: ['Date'] })

begin()

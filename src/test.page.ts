import { Window } from 'happy-dom'
import { populateGlobal } from 'vitest/runtime'

// A page within Node, for tests that bring screens and the demo server together: imported before all that needs one.
populateGlobal(globalThis, new Window({ url: 'http://localhost:3000' }), { bindFunctions: true })

import type { Family } from '../family.ts'
import { accounts } from './accounts.ts'
import { session } from './session.ts'

export const families: Family[] = [session, accounts]

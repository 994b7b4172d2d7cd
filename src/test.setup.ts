/*
 * Empties localStorage before each test, where there is one.
 */
import { beforeEach } from 'vitest'

beforeEach(() => globalThis.localStorage?.clear())

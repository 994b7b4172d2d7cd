// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { hashNow, Passwords } from './passwords.ts'
import type { Employee } from './scope.ts'
import { Store } from './store.ts'

const { work } = vi.hoisted(() => ({ work: { stands: false } }))
/** Hashes that cost next to nothing, and may stand still. */
vi.mock('node:crypto', async (original) => {
  const crypto = await original<typeof import('node:crypto')>()
  const scryptSync = (password: string, salt: string, size: number) => crypto.scryptSync(password, salt, size, { N: 2 })
  const scrypt = (password: string, salt: string, size: number, done: (error: null, hash: Buffer) => void) =>
    void (work.stands || setImmediate(() => done(null, scryptSync(password, salt, size))))
  return { ...crypto, scrypt, scryptSync }
})

let passwords: Passwords
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] })
  const store = new Store(':memory:')
  for (const login of ['A', 'B']) store.put('emp', { id: login, login, password: hashNow('right') } as Employee)
  passwords = new Passwords(store)
})
afterEach(() => void (vi.useRealTimers(), (work.stands = false)))

const check = async (login: string, password: string, address = 'phone') =>
  passwords.check(login, password, address).then((emp) => emp?.id ?? 'wrong', (refusal: Error) => refusal.message)

// Whether the name exists makes no difference.
test.each(['A', 'nobody'])('whoever guesses the password of %s has to wait, and nobody else', async (login) => {
  const answers: string[] = []
  const guesses = Array.from({ length: 30 }, async (_, number) => answers.push(await check(login, `guess ${number}`)))
  expect([await check('B', 'right'), await check('A', 'right', 'other phone')]).toEqual(['B', 'A'])
  await vi.waitFor(() => expect(answers.filter((answer) => answer === 'wrong')).toHaveLength(10))
  expect(answers.filter((answer) => answer === '尝试次数过多，请稍后再试！')).toHaveLength(15)

  await vi.advanceTimersByTimeAsync(10_000)
  await Promise.all(guesses)
  expect(answers.filter((answer) => answer === 'wrong')).toHaveLength(15)
  const late = check('A', 'right')
  await vi.advanceTimersByTimeAsync(2000)
  expect(await late).toBe('A')
})

test('the right password is never slowed down', async () => {
  for (let time = 0; time < 30; time++) expect(await check('A', 'right')).toBe('A')
})

test('one who signs in many times at once guesses nothing', async () => {
  expect(await Promise.all(Array.from({ length: 200 }, () => check('A', 'right')))).toEqual(Array(200).fill('A'))
})

test('many at once are let in one after the other, and sent away only when nothing moves', async () => {
  const answers: string[] = []
  const many = () => Promise.all(Array.from({ length: 300 }, async (_, phone) => answers.push(await check('A', 'right', `phone ${phone}`))))
  await many()
  expect(answers).toEqual(Array(300).fill('A'))
  work.stands = true
  void many()
  await vi.advanceTimersByTimeAsync(10_000)
  // The first two are still at work.
  expect(answers.slice(300)).toEqual(Array(298).fill('服务器繁忙，请稍后再试！'))
})

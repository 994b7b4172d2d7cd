import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { Refusal, refuse } from './envelope.ts'
import type { Employee } from './scope.ts'
import type { Store } from './store.ts'

const SIZE = 32
const derive = promisify<string, string, number, Buffer>(scrypt)

const newSalt = () => randomBytes(16).toString('hex')
const stored = (salt: string, hash: Buffer) => `${salt}:${hash.toString('hex')}`

/** A password as it is stored. It holds up the process: for seeding only. */
export function hashNow(password: string): string {
  const salt = newSalt()
  return stored(salt, scryptSync(password, salt, SIZE))
}

/** Stands in for the password of a name that nobody has, so that the answer takes as long. */
const NOBODY = stored(newSalt(), randomBytes(SIZE))

/** Each hash keeps a processor busy; the others are for everybody else's work. */
const AT_ONCE = 2
/** A whole firm signs in at eight o'clock. */
const LONGEST_QUEUE = 1000

/** So many attempts at one name from one address are free; from then on they come one by one, with a pause between. */
const FREE = 10
const PAUSE = 2000
/** Who would have to wait longer is sent away. Phones wait half a minute for an answer. */
const PATIENCE = 10_000
const BUSY = '服务器繁忙，请稍后再试！'
/** So many names with their addresses are remembered, those tried last. */
const REMEMBERED = 1000

/** Checks and changes passwords. Whoever guesses is slowed down. */
export class Passwords {
  /** Attempts since the last right one, and when the next may come. */
  private readonly attempts = new Map<string, { count: number; next: number }>()
  /** Checks under way, by what was tried. */
  private readonly checks = new Map<string, Promise<Employee | undefined>>()
  private running = 0
  private readonly queue: (() => void)[] = []

  constructor(private readonly store: Store) {}

  /** The employee with this name and password, if there is one. The same once more, while it is being checked, is no further guess. */
  check(login: string, password: string, address: string): Promise<Employee | undefined> {
    const tried = JSON.stringify([address, login, password])
    const known = this.checks.get(tried)
    if (known) return known
    const checked = this.compare(login, password, address).finally(() => this.checks.delete(tried))
    this.checks.set(tried, checked)
    return checked
  }

  private async compare(login: string, password: string, address: string): Promise<Employee | undefined> {
    const key = `${address} ${login}`
    await this.turn(key)
    const emp = this.store.find('emp', (row) => row.login === login)
    const known = emp?.password ?? NOBODY
    const [salt = '', hash = ''] = known.split(':')
    const isRight = timingSafeEqual(await this.hash(password, salt), Buffer.from(hash, 'hex'))
    // It may have been changed meanwhile.
    if (!emp || !isRight || this.store.get('emp', emp.id)?.password !== known) return undefined
    this.attempts.delete(key)
    return emp
  }

  async change(empId: string, password: string): Promise<void> {
    const salt = newSalt()
    this.store.update('emp', empId, { password: stored(salt, await this.hash(password, salt)), isFirstLogin: 'N' })
  }

  private async turn(key: string): Promise<void> {
    const now = performance.now()
    const { count, next } = this.attempts.get(key) ?? { count: 0, next: 0 }
    const at = count < FREE ? now : Math.max(now, next)
    if (at - now > PATIENCE) refuse('尝试次数过多，请稍后再试！')
    this.attempts.delete(key)
    this.attempts.set(key, { count: count + 1, next: at + PAUSE })
    if (this.attempts.size > REMEMBERED) this.attempts.delete(this.attempts.keys().next().value!)
    if (at > now) await new Promise((go) => setTimeout(go, at - now))
  }

  /** Waits in the queue, as long as anybody does. */
  private place(): Promise<void> {
    return new Promise((go, leave) => {
      const next = () => {
        clearTimeout(patience)
        go()
      }
      const patience = setTimeout(() => {
        this.queue.splice(this.queue.indexOf(next), 1)
        leave(new Refusal(BUSY))
      }, PATIENCE)
      this.queue.push(next)
    })
  }

  private async hash(password: string, salt: string): Promise<Buffer> {
    if (this.queue.length >= LONGEST_QUEUE) refuse(BUSY)
    if (this.running < AT_ONCE) this.running++
    else await this.place()
    try {
      return await derive(password, salt, SIZE)
    } finally {
      const next = this.queue.shift()
      if (next) next()
      else this.running--
    }
  }
}

import { readFileSync } from 'node:fs'
import { date, dateTime, type Clock } from '../clock.ts'
import type { Employee } from '../scope.ts'
import type { Store } from '../store.ts'

/** What a seeder works with. Its random numbers are its own, so that a new seeder changes no other's data. */
export interface World {
  store: Store
  /** Between 0 and 1, the same at every seeding. */
  random(): number
  /** A whole number within both bounds. */
  between(low: number, high: number): number
  pick<T>(items: readonly T[]): T
  /** The date so many days from today, e.g. -3. */
  day(offset: number): string
  /** A time of day so many days ago. What today has not reached yet happened just now. */
  past(ago: number, time: string): string
  /** So many minutes after another time, but not after now. */
  later(time: string, minutes: number): string
  /** Who signs in by this name. */
  person(login: string): Employee
  /** Stores the sample photo of a shop for the records of a family, and answers its address. */
  samplePhoto(family: string): string
  /** Benchmark sizes instead of those of the story. */
  bulk: boolean
}

export type Seeder = (world: World) => void

const earlier = (one: string, other: string) => (one < other ? one : other)

export function world(store: Store, clock: Clock, name: string, bulk: boolean): World {
  let state = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) | 0, 7)
  const random = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const day = (offset: number) => {
    const at = clock.now()
    at.setDate(at.getDate() + offset)
    return date(at)
  }
  const between = (low: number, high: number) => low + Math.floor(random() * (high - low + 1))
  return {
    store,
    random,
    between,
    pick: (items) => items[between(0, items.length - 1)]!,
    day,
    past: (ago, time) => earlier(`${day(-ago)} ${time}:00`, clock.text()),
    later: (time, minutes) => earlier(dateTime(new Date(new Date(time).getTime() + minutes * 60_000)), clock.text()),
    person: (login) => store.find('emp', (emp) => emp.login === login)!,
    samplePhoto(family) {
      const url = `seed/${family}.jpg`
      store.putFile(url, readFileSync(new URL('../assets/shopfront.jpg', import.meta.url)))
      return url
    },
    bulk,
  }
}

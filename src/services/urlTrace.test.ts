import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { gotoLoginPage } from '@/app/navigate'
import type { HttpRequest } from './http'
import { timestampMarker, URL_REQUEST } from './urlTrace'

vi.mock('@/app/navigate')
beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue()
  vi.useFakeTimers()
  URL_REQUEST.length = 0
})
afterEach(() => void vi.useRealTimers())

const sent = vi.fn(async (_request: HttpRequest) => ({ status: 200, data: {} }))
const ask = (path: string) =>
  timestampMarker(sent)({ method: 'GET', url: `http://server/${path}` }).then(() => 'sent', () => 'refused')

test('sign-ins that follow each other too fast are kept back, at last for good; other requests never', async () => {
  const times = async (path: string, n: number) => {
    const outcomes: string[] = []
    for (let i = 0; i < n; i++) outcomes.push(await ask(path))
    return outcomes
  }
  expect(new Set(await times('list', 40))).toEqual(new Set(['sent']))
  expect(URL_REQUEST).toMatchObject([{ requesturl: 'http://server/list', count: 40 }])

  const signIn = 'j_spring_security_check'
  expect(await times(signIn, 3)).toEqual(['sent', 'sent', 'refused'])
  vi.advanceTimersByTime(1000)
  // The pause begins the count anew: two more pass, 27 are kept back, the 30th slips through.
  expect(await times(signIn, 3)).toEqual(['sent', 'sent', 'sent'])
  expect(await times(signIn, 28)).toEqual([...Array(27).fill('refused'), 'sent'])
  expect(gotoLoginPage).not.toHaveBeenCalled()
  expect(await ask(signIn)).toBe('refused')
  expect(gotoLoginPage).toHaveBeenCalledOnce()
})

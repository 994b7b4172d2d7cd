import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import type { User } from '@/services/auth'
import { objectKey, upload } from './upload'

type Answer = 'ok' | 'no' | 'cut'

let answers: Record<string, Answer>
let sent: [string, Record<string, unknown>][]

beforeEach(() => {
  sent = []
  ROOT.IMAGE_URL_TYPE = 'qz/'
  ROOT.SETTINGS = { objectStorage: { url: '/put/' } }
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const road = url.startsWith('/put/') ? 'put' : url.split('/').at(-1)!
    sent.push([road, typeof body === 'string' ? (JSON.parse(body) as Record<string, unknown>) : {}])
    if (answers[road] === 'cut') throw new TypeError('Failed to fetch')
    const success = answers[road] === 'ok'
    return Response.json(road === 'put' ? (success ? { url: 'x' } : {}) : { success, message: '图片太大' })
  })
})
afterEach(() => vi.unstubAllGlobals())

const photo = () => ({
  id: 'P1', module: 'SOS', parentid: 'R1', storeName: '苏果',
  jpeg: new Blob(['x'], { type: 'image/jpeg' }), size: { width: 40, height: 30 }, key: 'qz/SOS/20260503/ZW1.jpg',
})

const refused = { why: 'refused', text: '保存失败:图片太大' }
const unanswered = { why: 'unanswered', text: '系统错误！' }

test.each<[string, string, Record<string, Answer>, string[], object | undefined]>([
  ['storage first', 'qingyun', { put: 'ok', insert: 'ok' }, ['put', 'insert'], undefined],
  ['no storage', 'qingyun', { put: 'no', upsert: 'ok' }, ['put', 'upsert'], undefined],
  ['storage unreachable, server too', 'qingyun', { put: 'cut', upsert: 'cut' }, ['put', 'upsert'], unanswered],
  ['stored but refused', 'qingyun', { put: 'ok', insert: 'no' }, ['put', 'insert'], refused],
  ['data first', '', { upsert: 'ok' }, ['upsert'], undefined],
  ['data refused', '', { upsert: 'no', put: 'ok', insert: 'ok' }, ['upsert', 'put', 'insert'], undefined],
  ['data refused, no storage', '', { upsert: 'no', put: 'no' }, ['upsert', 'put'], refused],
  ['data unanswered', '', { upsert: 'cut' }, ['upsert'], unanswered],
])('%s', async (_, attr1, given, roads, trouble) => {
  answers = given
  root.user = { attr1 } as User
  expect(await upload(photo())).toEqual(trouble)
  expect(sent.map(([road]) => road)).toEqual(roads)
})

test('a storage that never answers does not block the way to the server', async () => {
  vi.useFakeTimers()
  root.user = { attr1: 'qingyun' } as User
  vi.stubGlobal('fetch', (url: string, { signal }: RequestInit) =>
    url.startsWith('/put/')
      ? new Promise((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason as Error)))
      : signal!.aborted
        ? Promise.reject(signal!.reason as Error)
        : Promise.resolve(Response.json({ success: true })),
  )
  const sending = upload(photo())
  await vi.advanceTimersByTimeAsync(120_000)
  vi.useRealTimers()
  expect(await sending).toBeUndefined()
})

test('stuck photos hold up the others for some seconds; a slow line is not given all at once', async () => {
  vi.useFakeTimers()
  root.user = { attr1: 'qingyun' } as User
  const free: (() => void)[] = []
  const onTheirWay: string[] = []
  vi.stubGlobal('fetch', (url: string) => {
    if (!url.startsWith('/put/')) return Promise.resolve(Response.json({ success: true }))
    onTheirWay.push(url.slice(5))
    const answer = () => Response.json({ url })
    return url.includes('stuck') ? new Promise((resolve) => free.push(() => resolve(answer()))) : Promise.resolve(answer())
  })
  const keys = ['stuck1', 'stuck2', 'stuck3', 'a', 'b', 'c', 'd']
  const all = keys.map((key) => upload({ ...photo(), key }))
  await vi.advanceTimersByTimeAsync(4000)
  expect(onTheirWay).toEqual(keys.slice(0, 2))
  await vi.advanceTimersByTimeAsync(2000)
  expect(onTheirWay).toEqual(keys.slice(0, 3))
  await vi.advanceTimersByTimeAsync(5000)
  expect(onTheirWay).toEqual(keys)
  free.forEach((go) => go())
  await Promise.all(all)
  vi.useRealTimers()
})

test('each road describes the photo in its own way', async () => {
  root.user = { attr1: 'qingyun' } as User
  answers = { put: 'ok', insert: 'ok' }
  await upload(photo())
  answers = { upsert: 'ok' }
  await upload(photo())
  const common = { id: 'P1', module: 'SOS', parentid: 'R1', storeName: '苏果', dataOperationType: 'new' }
  expect(sent[1]![1]).toEqual({
    ...common,
    source: 'app',
    url: 'qz/SOS/20260503/ZW1.jpg',
    smallurl: 'qz/SOS/20260503/ZW1.jpg?image&action=resize:m_0,w_100',
    bigurl: 'qz/SOS/20260503/ZW1.jpg?image&action=resize:m_0,w_300',
    attachmentSize: 1200,
    attachmentName: 'ZW1.jpg',
  })
  expect(sent.at(-1)![1]).toEqual({ ...common, source: 'new app', url: 'data:image/jpeg;base64,eA==' })
})

test('photos of the same moment lie in different places, dated by the server', () => {
  root.user = { login: 'ZW' } as User
  ROOT.DATEMIDDLE = new Date(2031, 0, 2).getTime() - Date.now()
  const keys = Array.from({ length: 50 }, () => objectKey('SOS'))
  ROOT.DATEMIDDLE = 0
  // The last digit is drawn by lot and must not be what keeps them apart.
  expect(new Set(keys.map((key) => key.slice(0, -5))).size).toBe(50)
  expect(keys[0]).toMatch(/^qz\/SOS\/20310102\/ZW\d{14}\.jpg$/)
})

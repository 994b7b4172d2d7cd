/*
 * Tests how photos stay on the phone until the server has them, both through the photo list and
 * through the sending that runs by itself. The store, the browser's locks and the server are
 * replaced: kept holds what the phone would, and server records requests and gives the answers
 * that a test sets. A test either takes a photo in a list or puts one in with leave, as if from an
 * earlier page. Sending goes on in the background, so the tests wait for it before they compare
 * kept, the states in the list and the requests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import { setItem } from '@/platform/storage'
import { http } from '@/services/http'
import { ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { ownerState, startSending, type KeptPhoto } from './outbox'
import { photoListController, type PhotoList } from './photoList.controller'
import { photosArrived } from './unsent'

/** What the phone keeps, by user and photo. */
const kept = vi.hoisted(() => new Map<string, KeptPhoto>())
// Keys are arrays of login and photo id, joined by a slash for the map. Looking below a login
// therefore finds the photos of that user alone.
vi.mock('@/platform/indexedStore', () => ({
  indexedStore: () => {
    const below = (login: string) => [...kept].filter(([key]) => key.startsWith(`${login}/`))
    return {
      get: async (key: string[]) => kept.get(key.join('/')),
      getBelow: async (login: string) => below(login).map(([, value]) => value),
      keysBelow: async (login: string) => below(login).map(([key]) => key.split('/')),
      put: async (key: string[], value: KeptPhoto) => kept.set(key.join('/'), value),
      delete: async (key: string[]) => kept.delete(key.join('/')),
    }
  },
}))
vi.mock('./watermark', () => ({ compress: async () => ({ jpeg: picture(), size: { width: 1, height: 1 } }) }))

const picture = () => new Blob(['x'], { type: 'image/jpeg' })
const held = new Set<string>()

beforeEach(() => {
  kept.clear()
  vi.stubGlobal('phone', { takePhoto: async () => picture() })
  vi.stubGlobal('navigator', {
    onLine: true,
    locks: {
      // Like the browser's own request, it takes the callback second or after the options. A name
      // in held counts as locked by another tab and yields null; other names are granted at once,
      // even twice.
      async request(name: string, ...[how, work = how]: ((lock: object | null) => Promise<unknown>)[]) {
        return held.has(name) ? work!(null) : work!({})
      },
    },
  })
  // Sending by itself depends on the stored user being the one of this page, so each test starts
  // with the two alike.
  setItem('Quor_User_json_string', JSON.stringify(root.user))
  server.answers.queryByExamplePage = ok([])
  // Vitest runs the returned function after each test, so fake timers do not leak into the next
  // one even if a test fails halfway.
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

/** As an earlier page has left it. */
function leave(id: string, login = 'ZHANGWEI') {
  const photo = { id, module: 'SOS', parentid: 'R1', storeName: '苏果', jpeg: picture(), size: { width: 1, height: 1 }, key: 'k' }
  // The flag mayBeThere says that an earlier try may have reached the server although no answer
  // came back.
  kept.set(`${login}/${id}`, { photo, mayBeThere: true })
}

async function openList() {
  const list = open<PhotoList>((screen) => photoListController(screen, { parentid: 'R1', module: 'SOS', newpicture: true }))
  await answered()
  return list
}

/** Reading a picture takes the browser some turns. */
const answered = async () => {
  for (let i = 0; i < 5; i++) await settled()
}

async function take(list: PhotoList) {
  list.PxagetPhoto()
  reply('拍照')
  await answered()
}

/**
 * The promise stays open until the question is answered, so the reply has to come before the
 * await.
 */
async function remove(list: PhotoList) {
  const removed = list.delById(list.picList[0]!)
  reply('继续操作')
  await removed
}

const states = (list: PhotoList) => list.picList.map(({ id, state }) => [id, state])

test('a photo is kept from before it travels until the server has it', async () => {
  const inTime: number[] = []
  // Notes how many photos are kept at the moment the request arrives: 1 then, and 0 once it has
  // been answered.
  server.answers.upsert = () => (inTime.push(kept.size), ok())
  await take(await openList())
  expect([inTime, kept.size]).toEqual([[1], 0])
})

test('the list shows what an earlier page could not send, to its user alone, and sends it under its id', async () => {
  leave('MINE')
  leave('OTHERS', 'WANGFANG')
  const list = await openList()
  expect([states(list), photosArrived('R1')]).toEqual([[['MINE', 'failed']], false])
  server.answers.upsert = ok()
  // A tap on a failed photo sends it again instead of just showing it.
  list.PxaImgShow(list.picList[0]!)
  await answered()
  expect([states(list), photosArrived('R1')]).toEqual([[['MINE', 'saved']], true])
  expect(server.sentTo('upsert')).toMatchObject([{ id: 'MINE', parentid: 'R1', storeName: '苏果' }])
  expect([...kept.keys()]).toEqual(['WANGFANG/OTHERS'])
})

test('a photo whose answer alone was lost is shown once, as saved', async () => {
  leave('P1')
  // The server already lists P1 under the id that the phone still keeps, so the two become one
  // entry and the kept copy goes.
  server.answers.queryByExamplePage = ok([{ id: 'P0', url: '/0.jpg' }, { id: 'P1', url: '/1.jpg' }])
  expect(states(await openList()).sort()).toEqual([['P0', 'saved'], ['P1', 'saved']])
  expect(kept.size).toBe(0)
})

test('without a network the list still shows what waits', async () => {
  leave('P1')
  delete server.answers.queryByExamplePage
  const list = await openList()
  expect([list.state, states(list)]).toEqual(['failed', [['P1', 'failed']]])
})

// The first upload has no answer set, so the photo may be on the server and a failed deleteById
// leaves it in place. The second upload is refused outright, so removing that photo sends no
// further request: deleteById stays at two, the failed one and the successful one.
test('a photo that may have arrived goes only when the server confirms it; one that was refused goes at once', async () => {
  const list = await openList()
  await take(list)
  await remove(list)
  expect([list.picList.length, kept.size, said().at(-1)]).toEqual([1, 1, '系统错误!'])
  server.answers.deleteById = ok()
  await remove(list)
  expect([list.picList.length, kept.size, said().at(-1)]).toEqual([0, 0, '已删除.'])

  server.answers.upsert = refused()
  await take(list)
  await remove(list)
  expect([list.picList.length, kept.size, server.sentTo('deleteById').length]).toEqual([0, 0, 2])
})

test('what waits is sent by itself: quietly, not another tab’s, not another user’s', async () => {
  for (const id of ['P1', 'P2', 'BUSY']) leave(id)
  leave('OTHERS', 'WANGFANG')
  held.add('photo BUSY')
  server.answers.upsert = ({ id }) => (id === 'P1' ? refused() : ok())
  startSending()
  // P2 has gone. P1 was refused, BUSY is locked as if by another tab, and OTHERS belongs to
  // another user.
  await vi.waitFor(() => expect([...kept.keys()]).toEqual(['ZHANGWEI/P1', 'ZHANGWEI/BUSY', 'WANGFANG/OTHERS']))
  held.clear()

  // Somebody else has signed in beside this page.
  setItem('Quor_User_json_string', JSON.stringify({ login: 'WANGFANG' }))
  dispatchEvent(new Event('online'))
  await answered()
  // BUSY is free by now, yet nothing goes while the stored user differs from the user of this
  // page.
  expect(kept.size).toBe(3)

  setItem('Quor_User_json_string', JSON.stringify(root.user))
  dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect([...kept.keys()]).toEqual(['ZHANGWEI/P1', 'WANGFANG/OTHERS']))
  // P1 appears once: after its refusal the later rounds do not try it again by themselves.
  expect(server.sentTo('upsert').map(({ id }) => id)).toEqual(['P1', 'P2', 'BUSY'])
  expect(said()).toEqual([])
})

test('what waits also goes after the server has answered something else, with a rest between the rounds', async () => {
  leave('P7')
  server.answers.queryById = ok()
  const answer = () => http.get('/mobile/dot/queryById')
  const sent = () => server.sentTo('upsert').length
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  startSending()
  await vi.waitFor(() => expect(sent()).toBe(1))
  // Three answers close together call for one more round, not three, and it waits for the rest to
  // pass: nothing has gone after 20 seconds, and the second try has after 40.
  await Promise.all([answer(), answer(), answer()])
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sent()).toBe(1)
  await vi.advanceTimersByTimeAsync(20_000)
  await vi.waitFor(() => expect(sent()).toBe(2))
  // Its own failure is no reason to go on.
  await vi.advanceTimersByTimeAsync(300_000)
  expect(sent()).toBe(2)
  server.answers.upsert = ok()
  // An answer to some other request sets off the next round, which now succeeds and empties the
  // store.
  await answer()
  await vi.waitFor(() => expect(kept.size).toBe(0))
})

test('a stuck photo holds up the others that wait for seconds only', async () => {
  for (const id of ['STUCK', 'P3']) leave(id)
  // The promise for STUCK never settles. P3 must still get its turn within the 30 seconds of fake
  // time, while STUCK stays kept.
  server.answers.upsert = ({ id }) => (id === 'STUCK' ? new Promise(() => {}) : ok())
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  startSending()
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  await vi.waitFor(() => expect([...kept.keys()]).toEqual(['ZHANGWEI/STUCK']))
})

test('whoever takes a photo on a full phone is told to wait for it', async () => {
  // The put of the replaced store goes through kept.set, so this throw turns into one failed
  // write, as on a phone without space.
  vi.spyOn(kept, 'set').mockImplementationOnce(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  server.answers.upsert = ok()
  await take(await openList())
  expect(said()).toEqual(['手机存储空间不足，新照片上传成功前请不要关闭页面！'])
})

test('a list that opens while its photo is being sent waits for the same answer', async () => {
  leave('P9')
  let answer = () => {}
  // Holds the answer back until the test calls answer, so that the list opens while the upload is
  // still under way.
  server.answers.upsert = () => new Promise((resolve) => (answer = () => resolve(ok())))
  startSending()
  await answered()
  const list = await openList()
  expect(states(list)).toEqual([['P9', 'sending']])
  answer()
  await answered()
  // A single upload is recorded: the list took over the result of the running one and did not send
  // the photo again.
  expect([states(list), server.sentTo('upsert').length]).toEqual([[['P9', 'saved']], 1])
})

test('the record that a photo hangs on is stored before it, and once; its refusal leaves the photo its way', async () => {
  server.answers.upsert = ok()
  const owner = { path: '/data/batchUpsert', body: [{ id: 'R2' }] }
  const list = open<PhotoList>((screen) => photoListController(screen, { parentid: 'R2', owner, module: 'SOS', newpicture: true, isnewmode: true }))
  const sent: string[][] = []
  const states: unknown[] = []
  // One photo is taken for each answer to the owner's request. Without an answer the photo is held
  // back; after a refusal it is sent all the same; after the first success the owner is not sent
  // again, so the fourth photo travels alone.
  for (const answer of [undefined, refused(), ok(), ok()]) {
    server.answers.batchUpsert = answer
    server.sent = []
    await take(list)
    sent.push(server.sent.map(([name]) => name))
    states.push(ownerState('R2'))
  }
  expect(sent).toEqual([['batchUpsert'], ['batchUpsert', 'upsert'], ['batchUpsert', 'upsert'], ['upsert']])
  // Refused after a try without an answer, it may be there already.
  expect(states).toEqual(['unsure', 'unsure', 'stored', 'stored'])
  // What remains is the first photo, held back when its owner got no answer. The owner is kept
  // with it, so a later try can still store the record first.
  expect([...kept.values()]).toMatchObject([{ owner }])
})

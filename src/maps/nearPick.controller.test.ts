/*
 * Checks the picker of nearby outlets with the server, alerts, events and phone position replaced
 * by mocks. Before each test the controller is started afresh and its first search awaited, so the
 * tests begin with three listed outlets and one request already made. They then move, zoom, mark
 * or confirm, and read the outcome from the last request's parameters, the labelled markers and
 * the emitted events.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStack } from '@/app/stack'
import { layer, root } from '@/app/state'
import type { Account } from '@/services/account'
import type { Envelope } from '@/services/http'
import type { PositionOutcome } from '@/services/position'
import { radiusAt } from './nearby'
import { dotNearController, type NearPick } from './nearPick.controller'

/**
 * Vitest lifts vi.mock above the imports, so the factories can use only values that are created
 * through vi.hoisted.
 */
const server = vi.hoisted(() => ({ get: vi.fn<(url: string, params: Record<string, unknown>) => Promise<unknown>>() }))
// The module's other exports stay real; only http is exchanged.
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))
const told = vi.hoisted(() => ({ showAlert: vi.fn(), emit: vi.fn(), locate: vi.fn<() => Promise<PositionOutcome>>() }))
vi.mock('@/app/alert', () => ({ showAlert: told.showAlert }))
vi.mock('@/app/events', async (load) => ({ ...(await load<object>()), emit: told.emit }))
// Behaves as the controller expects: a position when found, otherwise a message and no value. Only
// askPosition is provided, so a test of navigate() would have to add goToNavigation here.
vi.mock('@/services/position', () => ({
  async askPosition(failed: string) {
    const outcome = await told.locate()
    return outcome.state === 'found' ? outcome.position : told.showAlert(failed)
  },
}))

const row = (id: string, acctName = id): Account => ({ id, acctName, acctType: 'Store', lng: 118.78, lat: '32.07' })
const reply = (...rows: Account[]): Envelope<Account[]> => ({ success: true, result: rows })
const asked = () => server.get.mock.lastCall![1]
/**
 * The marker for the phone has no label, so the filter leaves the outlets alone.
 */
const labels = () => screen.markers.filter(({ label }) => label).map(({ label, sign }) => [label, sign])

let screen: NearPick
/**
 * A detached scope gives effects created by the controller an owner, as no component is mounted
 * here.
 */
const scope = effectScope(true)
beforeEach(async () => {
  // Has to run before the controller starts, because a later test counts its first search as the
  // one and only request.
  vi.clearAllMocks()
  // Two outlets share a name, so only the id can tell them apart. The third has no longitude: it
  // counts in the list but gets no marker.
  server.get.mockResolvedValue(reply(row('a', '好邻居'), row('b', '好邻居'), { ...row('c'), lng: '' }))
  const stack = createStack()
  stack.pushPath('html/pick/dot.near')
  Object.assign(root, {
    pickNavigator: stack,
    selectType: 'selectNearDot',
    queryDotParams: { security: 'my', acctType: 'Store', myLongitude: 118.7764, myLatitude: 32.0723, distance: '' },
  })
  screen = layer<NearPick>(root)
  scope.run(() => dotNearController(screen))
  // The reply arrives asynchronously; without this wait a test could click on a row that is not
  // there yet.
  await vi.waitFor(() => expect(screen.dotPageInfo.list).toHaveLength(3))
})
afterEach(() => vi.useRealTimers())

test.each([[12, 20], [13, 8], [14, 4], [15, 2], [16, 0.8], [17, 0.4], [18, 0.2], [19, 0.08]])(
  'at level %d outlets are looked for within %d',
  (zoom, radius) => expect(radiusAt(zoom)).toBeCloseTo(radius),
)

test('the first search is around the given place; outlets without a place are not drawn', () => {
  // The given distance is empty, but initMap sets it from the first level, 15: 0.5 * 4 = 2.
  expect(asked()).toMatchObject({ security: 'my', acctType: 'Store', myLongitude: 118.7764, myLatitude: 32.0723, distance: 2 })
  expect(asked()).not.toHaveProperty('acctParentId')
  expect(labels()).toEqual([['好邻居', 'pin'], ['好邻居', 'pin']])
})

test('moving keeps the radius, zooming changes it', () => {
  const centre = { lng: 118.9, lat: 32.2 }
  screen.zoomed({ centre, zoom: 16 })
  // Read without waiting, so the request must leave within zoomed() itself; an await before it
  // would make this see the first search.
  expect(asked()).toMatchObject({ myLongitude: 118.9, myLatitude: 32.2, distance: 0.8 })
  screen.moved({ centre: { lng: 119, lat: 32 }, zoom: 16 })
  expect(asked()).toMatchObject({ myLongitude: 119, distance: 0.8 })
})

test('a late reply to an earlier search changes neither list nor markers', async () => {
  let late = (_reply: unknown) => {}
  // Holds back the reply to the next search until late() is called, so that the newer search is
  // answered first.
  server.get.mockReturnValueOnce(new Promise((resolve) => (late = resolve)))
  screen.moved({ centre: { lng: 1, lat: 1 }, zoom: 15 })
  server.get.mockResolvedValueOnce(reply(row('new')))
  screen.moved({ centre: { lng: 2, lat: 2 }, zoom: 15 })
  await vi.waitFor(() => expect(labels()).toEqual([['new', 'pin']]))
  late(reply(row('old')))
  // A timer fires after the waiting promise steps are done, so the old reply has had its chance to
  // do harm before the check.
  await new Promise((resolve) => setTimeout(resolve))
  expect(labels()).toEqual([['new', 'pin']])
  expect(screen.dotPageInfo.list).toMatchObject([{ id: 'new' }])
})

test('the marked outlet stands out, by its id, and is answered', () => {
  screen.click(screen.dotPageInfo.list[1]!)
  // Both carry the same name, yet only the one with id b changes its sign.
  expect(labels()).toEqual([['好邻居', 'pin'], ['好邻居', 'chosen']])
  screen.confirm()
  expect(told.emit).toHaveBeenCalledExactlyOnceWith('selectNearDot', expect.objectContaining({ id: 'b' }))
  expect(root.pickNavigator.pages).toHaveLength(0)
})

test('an outlet that a later search dropped is no choice', async () => {
  // The mark on outlet a outlives the new search, but chosen() looks it up among the listed rows,
  // finds only z and yields nothing.
  screen.click(screen.dotPageInfo.list[0]!)
  server.get.mockResolvedValue(reply(row('z')))
  screen.moved({ centre: { lng: 2, lat: 2 }, zoom: 15 })
  await vi.waitFor(() => expect(screen.dotPageInfo.list).toHaveLength(1))
  screen.confirm()
  expect(told.showAlert).toHaveBeenCalledWith('请选择您所需要的数据.')
  expect(told.emit).not.toHaveBeenCalled()
})

test('going back answers null', () => {
  screen.back()
  expect(told.emit).toHaveBeenCalledExactlyOnceWith('selectNearDot', null)
})

test('the locate button searches around the phone; a refusal leaves everything', async () => {
  const { view } = screen
  told.locate.mockResolvedValueOnce({ state: 'refused' })
  await screen.getCurrentLocation()
  expect(told.showAlert).toHaveBeenCalledWith('获取位置信息失败')
  // Compares the object itself: after a refusal the view must not even be replaced by an equal
  // one.
  expect(screen.view).toBe(view)
  expect(server.get).toHaveBeenCalledTimes(1)

  told.locate.mockResolvedValueOnce({
    state: 'found',
    position: { longitude: 118.5, latitude: 32.5, addr: '', country: '', province: '', city: '', district: '', street: '', pois: [] },
  })
  await screen.getCurrentLocation()
  expect(asked()).toMatchObject({ myLongitude: 118.5, myLatitude: 32.5 })
  // An exact match, so the new view holds no zoom.
  expect(screen.view).toEqual({ lng: 118.5, lat: 32.5 })
  expect(screen.markers[0]).toMatchObject({ sign: 'me', lng: 118.5 })
})

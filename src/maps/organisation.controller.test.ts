import { effectScope, reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import type { PositionOutcome } from '@/services/position'
import { systemMapController, type SystemMap } from './organisation.controller'

const server = vi.hoisted(() => ({ get: vi.fn<(path: string, params: Record<string, unknown>) => Promise<unknown>>() }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))
const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/app/alert', () => ({ showAlert }))
const phone = vi.hoisted(() => ({ outcome: undefined as PositionOutcome | undefined }))
vi.mock('@/services/position', () => ({
  askPosition: async (failed: string) => (phone.outcome?.state === 'found' ? phone.outcome.position : showAlert(failed)),
}))

const replies: Record<string, unknown> = {}
const at = (longitude: number): PositionOutcome => ({
  state: 'found',
  position: { longitude, latitude: 32, addr: '中山北路', country: '', province: '', city: '', district: '', street: '', pois: [] },
})
const sent = () => server.get.mock.calls.map(([path]) => path.split('/').pop()).slice(1)
const back = vi.fn()

async function open(orgPstAppStatus: string, outcome: PositionOutcome) {
  const record = { orgPstAppStatus, orgLng: '118.1', orgLat: '32', orgTempLng: '118.2', orgTempLat: '32', orgAddress: '总部' }
  replies.queryCurrentOrgPosition = { success: true, result: record }
  phone.outcome = outcome
  const screen = reactive({}) as SystemMap
  await effectScope(true).run(() => systemMapController(screen, back))
  return screen
}

beforeEach(() => {
  vi.clearAllMocks()
  root.user = { ...root.user, org_id: 'ORG', postn_id: 'POS' }
  Object.assign(replies, { orgTempPosUp: { success: true }, createOrgPositionApproval: { success: true } })
  server.get.mockImplementation(async (path) => replies[path.split('/').pop()!])
})

test.each([
  ['Approvaling', at(118.5), '审批中，无法提交'],
  ['Approvaled', at(118.1), '当前组织位置相同，无法提交'],
  ['Reject', at(118.2), '当前位置已被拒绝过，请重新定位'],
  ['New', { state: 'refused' }, '请重新定位'],
  ['Reject', { state: 'unavailable' }, '请重新定位'],
] as const)('%s and %o: nothing is sent', async (status, outcome, text) => {
  const screen = await open(status, outcome as PositionOutcome)
  await screen.saveLocation()
  expect(showAlert).toHaveBeenLastCalledWith(text)
  expect(sent()).toEqual([])
})

test('a new place is stored, then submitted, and the page closes', async () => {
  const screen = await open('Approvaled', at(118.2))
  await screen.saveLocation()
  expect(server.get).toHaveBeenCalledWith('/mobile/user/orgTempPosUp', {
    orgTempLng: 118.2, orgTempLat: 32, orgPstAppStatus: 'New', orgAddress: '中山北路', org_id: 'ORG',
  }, expect.anything())
  expect(server.get).toHaveBeenLastCalledWith('/mobile/user/createOrgPositionApproval', {
    subStrUrl: 'common/orgSubmit', recordId: 'ORG', postnId: 'POS',
  }, expect.anything())
  expect(showAlert).toHaveBeenLastCalledWith('提交成功')
  expect(back).toHaveBeenCalledOnce()
})

test.each([
  ['orgTempPosUp', '提交失败'],
  ['createOrgPositionApproval', '提交失败:没有权限'],
])('refused by %s', async (path, text) => {
  const screen = await open('New', at(118.5))
  replies[path] = { success: false, message: '没有权限' }
  await screen.saveLocation()
  expect(showAlert).toHaveBeenLastCalledWith(text)
  expect(back).not.toHaveBeenCalled()
})

test('the approved place is shown once approved, otherwise the proposed one', async () => {
  expect((await open('Approvaled', at(1))).organisation).toEqual({ lng: 118.1, lat: 32 })
  expect((await open('Reject', at(1))).organisation).toEqual({ lng: 118.2, lat: 32 })
})

test('an organisation without a place can be given its first one; a query that fails can be repeated', async () => {
  replies.queryCurrentOrgPosition = { success: false }
  phone.outcome = at(118.5)
  const screen = reactive({}) as SystemMap
  await effectScope(true).run(() => systemMapController(screen, back))
  expect([screen.isLoaded, screen.hasFailed]).toEqual([false, true])
  replies.queryCurrentOrgPosition = { success: true, result: null }
  await screen.load()
  expect([screen.isLoaded, screen.hasFailed]).toEqual([true, false])
  await screen.saveLocation()
  expect(showAlert).toHaveBeenLastCalledWith('提交成功')
})

import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { loginLog } from './loginLog'
import type { PositionOutcome } from './position'

const server = vi.hoisted(() => ({ post: vi.fn(async () => ({ success: true })) }))
vi.mock('./http', () => ({ http: server }))
const outcomes = vi.hoisted(() => [] as PositionOutcome[])
vi.mock('./position', () => ({ queryLocationByPosition: async () => outcomes.shift() }))

const found = {
  state: 'found',
  position: { province: '江苏省', city: '南京市', district: '鼓楼区', street: '中山北路', addr: '8号' },
} as PositionOutcome
const client = { netWorkType: '', platform: 'android', token: 'DEVICE' }
const place = { province: '江苏省', city: '南京市', address: '鼓楼区中山北路8号' }

beforeEach(() => {
  ROOT.CLIENT_TYPE = 'android'
  vi.stubGlobal('device', { uuid: 'DEVICE' })
})

test.each([
  ['found at the second attempt', [{ state: 'unavailable' }, found], { ...place, ...client }],
  ['never found', [{ state: 'unavailable' }, { state: 'unavailable' }], client],
  ['refused, and not asked again', [{ state: 'refused' }, found], client],
] as const)('%s', async (_name, answers, body) => {
  outcomes.splice(0, 9, ...(answers as readonly PositionOutcome[]))
  await loginLog()
  expect(server.post).toHaveBeenLastCalledWith('/mobile/log/createLoginLog', body)
})

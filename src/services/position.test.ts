/*
 * Checks how the phone's position is found, converted and turned into walking directions. The real
 * functions run, while the platform's fix, the browser window, the alerts and fetch are replaced,
 * so a test arranges an outcome, calls one function and reads what the replacements were given.
 * The setup before each test restores a found fix and a geocoder that answers; a test changes just
 * what it is about.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import type { FixOutcome } from '@/platform/position'
import { goToNavigation, queryLocationByPosition } from './position'

/**
 * An object and not a plain value: the replaced readFix looks into it at each call, so a test can
 * change the outcome after the module was loaded.
 */
const phone = vi.hoisted(() => ({ outcome: { state: 'unavailable' } as FixOutcome }))
vi.mock('@/platform/position', () => ({ readFix: async () => phone.outcome }))
const openOutside = vi.hoisted(() => vi.fn<(address: string) => boolean>())
vi.mock('@/platform/browser', () => ({ openOutside }))
const { showAlert, agreed } = vi.hoisted(() => ({ showAlert: vi.fn(), agreed: vi.fn<() => Promise<boolean>>() }))
vi.mock('@/app/alert', () => ({ showAlert, agreed }))

const testPosition = { lng: 118.7764, lat: 32.0723 }
const fix = { latitude: 39.908, longitude: 116.397 }
const geocode = vi.fn<(url: string) => Promise<unknown>>()

beforeEach(() => {
  vi.clearAllMocks()
  ROOT.CLIENT_TYPE = 'android'
  ROOT.APP_ID = 'app'
  // The settings are a new object for each test, so a testPosition that one row sets does not
  // reach the next row.
  ROOT.SETTINGS = { geocoder: { url: 'https://map.example' }, directions: 'https://way.example' }
  phone.outcome = { state: 'found', fix }
  openOutside.mockReturnValue(true)
  geocode.mockResolvedValue({ status: '0', result: { addressComponent: { province: '北京市', district: '东城区' } } })
  vi.stubGlobal('fetch', async (url: string) => ({ json: () => geocode(url) }))
})

test('the position is told in BD-09, with its address', async () => {
  const outcome = await queryLocationByPosition()
  expect(outcome).toMatchObject({ state: 'found', position: { province: '北京市', city: '', addr: '北京市东城区' } })
  if (outcome.state !== 'found') return
  expect(outcome.position.latitude).toBeCloseTo(39.915744474, 8)
  expect(outcome.position.longitude).toBeCloseTo(116.409616429, 8)
  const asked = new URL(geocode.mock.calls[0]![0]).searchParams
  // The geocoder has to be asked about the converted degrees, 39.9157 and 116.4096, not the raw
  // fix of 39.908 and 116.397.
  expect(asked.get('location')).toBe(`${outcome.position.latitude},${outcome.position.longitude}`)
})

test('a geocoder that fails costs the address and not the position', async () => {
  geocode.mockRejectedValue(new Error('offline'))
  expect(await queryLocationByPosition()).toMatchObject({ state: 'found', position: { addr: '' } })
})

const made = { state: 'found', position: { latitude: testPosition.lat, longitude: testPosition.lng } }
// A test position replaces a missing fix, never a refusal by the user. In the last row the web
// client does not ask the phone at all, so its refusal is not noticed.
test.each([
  ['refused', 'android', true, { state: 'refused' }],
  ['refused', 'android', false, { state: 'refused' }],
  ['unavailable', 'android', true, made],
  ['unavailable', 'android', false, { state: 'unavailable' }],
  ['refused', 'web', true, made],
] as const)('%s on %s, test position set: %s', async (state, client, isSet, expected) => {
  phone.outcome = { state }
  ROOT.CLIENT_TYPE = client
  if (isSet) ROOT.SETTINGS.testPosition = testPosition
  expect(await queryLocationByPosition()).toMatchObject(expected)
})

// An unescaped & in the name would add a second mode, and # would cut off the parameters behind
// it.
test('names cannot add to the address of the directions page', async () => {
  await goToNavigation({ lng: 118.8, lat: 32.1, name: '好邻居&mode=driving#一店' })
  const { origin, pathname, searchParams } = new URL(openOutside.mock.calls[0]![0])
  expect(origin + pathname).toBe('https://way.example/direction')
  expect([...searchParams.keys()]).toEqual(['origin', 'destination', 'mode', 'region', 'output', 'src'])
  expect(searchParams.get('mode')).toBe('walking')
  expect(searchParams.get('destination')).toBe('latlng:32.1,118.8|name:好邻居&mode=driving#一店')
})

test('a window that did not come up is opened by a further tap', async () => {
  openOutside.mockReturnValueOnce(false)
  agreed.mockResolvedValue(true)
  await goToNavigation({ lng: 118.8, lat: 32.1, name: '' })
  // The first opening answers false, so the user is asked once and his consent opens the page a
  // second time.
  expect([agreed.mock.calls.length, openOutside.mock.calls.length]).toEqual([1, 2])
})

test('no directions without a position', async () => {
  phone.outcome = { state: 'refused' }
  await goToNavigation({ lng: 118.8, lat: 32.1, name: '' })
  expect(showAlert).toHaveBeenCalledWith('获取位置信息失败')
  expect(openOutside).not.toHaveBeenCalled()
})

import { beforeEach, expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import { checkloadFlag, getlov, getlovName, hasList, updateDirectOrder } from './lov'

const { showAlert, get } = vi.hoisted(() => ({ showAlert: vi.fn(), get: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', () => ({ http: { get } }))

const VALUES = 'Quor_StaticValue_json_string'
const ADDRESSES = 'Quor_AddressValue_json_string'
const rows: Record<string, unknown[]> = {
  '/base/staticvalue/queryAll': [
    { type: 'STATUS', val: '1', name: '新建' },
    { type: 'STATUS', val: '1', name: '旧名' },
    { type: 'STATUS', val: '2', name: '新建' },
  ],
  '/base/address/queryAddress': [{ t: 'State', n: '江苏省', p: '中国' }],
  '/qz/brandProd/queryAll': [{ brand: '甲', series: '鲜奶' }],
  '/mobile/directOrder/queryOrderType': [{ orderTypeCode: '1' }],
}

/** Answers to single paths in place of the usual ones; undefined is a broken connection. */
let instead: Record<string, object | undefined>
const asked = () => get.mock.calls.map(([path, params]) => path.split('/').at(-1) + (params?.type ? `:${params.type}` : ''))

beforeEach(() => {
  vi.resetAllMocks()
  instead = { '/mobile/system/getLoadDataFlag': { success: true, result: [] } }
  root.lov = {}
  root.lastloadTime = ''
  get.mockImplementation(async (path: string) => {
    const reply = path in instead ? instead[path] : { success: true, result: rows[path] }
    if (!reply) throw new Error('no network')
    return reply
  })
})

test('codes and their texts', async () => {
  expect(getlov('1', 'STATUS')).toBe('1')
  await checkloadFlag()
  expect(['1', '9', 1, 0, ' '].map((code) => getlov(code, 'STATUS'))).toEqual(['新建', '9', '1', undefined, undefined])
  expect([getlov('1', 'NONE'), getlovName('新建', 'STATUS'), getlovName('?', 'STATUS')]).toEqual(['1', '1', '?'])
})

test('the first check fetches all lists, the next ones only what has changed since', async () => {
  await checkloadFlag()
  expect(asked()).toEqual(['getLoadDataFlag', 'queryAddress', 'queryAll', 'queryAll:sos', 'queryAll:vie'])
  expect(root.lov_Province).toHaveLength(1)

  const last = (root.lastloadTime = '2024-03-05 08:00:00')
  instead['/mobile/system/getLoadDataFlag'] = {
    success: true,
    result: [{ type: 'LOV', lastUpd: last }, { type: 'SOS', lastUpd: '2024-03-05 08:00:01' }, { type: 'OTHER', lastUpd: '2025-01-01 00:00:00' }],
  }
  get.mockClear()
  await checkloadFlag()
  expect(asked()).toEqual(['getLoadDataFlag', 'queryAll:sos'])
  expect(root.lastloadTime > last).toBe(true)
})

test('a list that is refused is asked for again, and no other', async () => {
  instead['/base/address/queryAddress'] = { success: false }
  await checkloadFlag()
  expect(root.lastloadTime).not.toBe('')
  get.mockClear()
  delete instead['/base/address/queryAddress']
  await checkloadFlag()
  expect(asked()).toEqual(['getLoadDataFlag', 'queryAddress'])
  get.mockClear()
  await checkloadFlag()
  expect(asked()).toEqual(['getLoadDataFlag'])
})

test('without an answer the kept copies serve; an unreadable one is fetched again', async () => {
  root.lastloadTime = '2024-03-05 08:00:00'
  localStorage.setItem(VALUES, '[{')
  for (const key of [ADDRESSES, 'Quor_SOS_json_string', 'Quor_CG_json_string']) localStorage.setItem(key, '[]')
  instead['/mobile/system/getLoadDataFlag'] = undefined
  await checkloadFlag()
  expect(asked()).toEqual(['getLoadDataFlag', 'queryAll'])
  expect(getlov('1', 'STATUS')).toBe('新建')
  expect(root.lastloadTime).toBe('2024-03-05 08:00:00')
})

test('a list that did not come is asked for by whoever needs it, once', async () => {
  instead['/base/staticvalue/queryAll'] = undefined
  expect(await hasList('lov')).toBe(false)
  delete instead['/base/staticvalue/queryAll']
  get.mockClear()
  expect(await Promise.all([hasList('lov'), hasList('lov')])).toEqual([true, true])
  expect([await hasList('lov'), getlov('1', 'STATUS')]).toEqual([true, '新建'])
  expect(asked()).toEqual(['queryAll'])
})

test('a start without a network leaves the offline orders their types', async () => {
  localStorage.setItem('Quor_DirectOrderXx_json_string', '[1]')
  instead['/mobile/directOrder/queryOrderType'] = undefined
  await updateDirectOrder()
  expect(localStorage.getItem('Quor_DirectOrderXx_json_string')).toBe('[1]')
  expect(showAlert.mock.calls).toEqual([['系统错误!'], ['系统错误!']])
  get.mockRejectedValue({ status: 0 })
  await updateDirectOrder(true)
  expect(showAlert).toHaveBeenCalledTimes(2)
})

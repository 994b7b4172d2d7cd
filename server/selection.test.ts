// @vitest-environment node
import { beforeAll, expect, test } from 'vitest'
import type { Call } from './call.ts'
import { select } from './selection.ts'
import { Store } from './store.ts'

const store = new Store(':memory:')
beforeAll(() => {
  store.put('org', { id: 'JS', parentId: '' })
  store.put('org', { id: 'NJ', parentId: 'JS' })
  store.put('org', { id: 'AH', parentId: '' })
  store.put('account', { id: 'C', province: '安徽省', city: '合肥市' })
  // Row 1 has no province, so an address filter must look at account C; rows 2 and 3 have no
  // `lastUpdated`, so sorting by change must use `created`.
  const opties = [
    { id: '1', optyName: '重庆路店', accntId: 'C', orgId: 'NJ', rate: '30', created: '2024-01-01', lastUpdated: '2024-03-01' },
    { id: '2', optyName: '安庆路店', province: '江苏省', city: '南京市', orgId: 'AH', rate: '100', created: '2024-01-02' },
    { id: '3', optyName: '北京路店', province: '江苏省', city: '苏州市', orgId: 'JS', rate: '30', created: '2024-01-03' },
  ]
  // The order of insertion matters: `select` reverses the list when no sort is given, which makes
  // '321' the list's own order.
  for (const row of opties) store.put('opty', row)
})

// The last column joins the ids of the rows in order. By sound the names run an, bei, chong, hence
// '231'. `toString` is a name every object inherits, so it must not be taken for a sort order.
// 'JS,none' gives '31' because NJ lies below JS and the unknown id adds nothing.
test.each<[string, Record<string, string>, string]>([
  ['its own order', { sortType: 'createOrder', sortDirection: 'desc' }, '321'],
  ['the sound of the names', { sortType: 'nameOrder', sortDirection: 'asc' }, '231'],
  ['the same, turned round', { sortType: 'nameOrder', sortDirection: 'desc' }, '132'],
  ['the last change, else the creation', { sortType: 'updateOrder', sortDirection: 'desc' }, '132'],
  ['an order that the toolbar does not know', { sortType: 'toString' }, '321'],
  ['a province, also that of the customer', { filterType: 'addrFilter', filterParm1: '安徽省', filterParm2: '', filterParm3: '' }, '1'],
  ['a city', { filterType: 'addrFilter', filterParm1: '江苏省', filterParm2: '苏州市' }, '3'],
  ['organisations with those below them', { filterType: 'orgFilter', filterParms: 'JS,none' }, '31'],
  ['a win rate', { filterType: 'optyRate', filterParm1: '30' }, '31'],
  ['a filter of the list itself', { filterType: 'dayFilter', filterParm1: '2024-01-01' }, '321'],
])('the toolbar asks for %s', (_what, params, expected) => {
  // Without a `scope`, `select` never reads the user, so a store and parameters are enough of a
  // call.
  const rows = select({ kind: 'opty', search: ['optyName'] }, { store, params } as unknown as Call)
  expect(rows.map(({ id }) => id).join('')).toBe(expected)
})

/*
 * Checks which query the product picker sends for an edition and a visit, and how taps become a
 * choice. `openPicker` opens it over a host that listens for `addProduct`, on a stack with one
 * page. A confirmed choice thus shows twice: as ids in `chosen` and as an emptied stack.
 */
import { expect, test } from 'vitest'
import { emit, on } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Product } from '@/goods/products'
import { ok, open, said, server, settled } from '@/test.kit'
import { productPickController, type ProductPick, type Visited } from './productPick.controller'

async function openPicker(visited: Visited, several: boolean) {
  const chosen: string[][] = []
  const answers = open(() => on('addProduct', (products) => chosen.push(products.map(({ prodId }) => prodId))))
  const stack = createStack()
  stack.pushPage('html/visit/add.product.list')
  // Both queries give the same rows, so one helper serves each edition. Three rows at a page size
  // of 3 fill the page.
  server.answers.queryPickerProds = server.answers.queryByProdPage = ok(['P1', 'P2', 'P3'].map((id) => ({ id, prodId: id, pageSize: 3 })))
  const host = { pageData: { accntItem: { acctId: 'A1' } }, security: 'my' }
  const screen = open<ProductPick>((picker) => productPickController(picker, stack, visited, several), {}, Object.assign(answers, host))
  await settled()
  // Rows are looked up anew for each tap, so positions refer to the list as it stands then.
  const tap = (...at: number[]) => at.forEach((row) => screen.tap(screen.rows()[row] as Product))
  return { screen, stack, chosen, tap }
}

const PAGE = { currentCount: 0, totalFlag: false }
test.each<[edition: string, visited: Visited, path: string, params: object]>([
  ['qz', 'store', 'queryPickerProds', { acctId: 'A1', isEffective: 'Y', userId: 'U1', orgId: 'O1' }],
  ['corvel', 'store', 'queryByProdPage', { dotId: 'A1', status: 'Active', userId: 'U1', orgId: 'O1' }],
  ['corvel', 'dealer', 'queryPickerProds', { acctId: 'A1' }],
])('edition %s offers the goods of the account (%s)', async (edition, visited, path, params) => {
  // Must come before opening, because the path is chosen from the edition when the picker is set
  // up.
  root.user.appId = edition
  await openPicker(visited, false)
  emit('runsearch', { model: 'prodListPage', searchText: '酸奶' })
  await settled()
  // `security` goes along just when a search text is given, so the opening query lacks it.
  expect(server.sent).toEqual([[path, { ...params, ...PAGE }], [path, { ...params, ...PAGE, searchText: '酸奶', security: 'my' }]])
})

test('one product is chosen at most, and a second tap keeps it', async () => {
  const { screen, stack, chosen, tap } = await openPicker('store', false)
  // Confirming with nothing chosen says so and leaves the page on the stack.
  screen.confirm()
  expect([said(), stack.pages.length]).toEqual([['请选择商品'], 1])
  // P3 takes the place of P1, and tapping it again does not clear it.
  tap(0, 2, 2)
  screen.confirm()
  expect([chosen, stack.pages.length]).toEqual([[['P3']], 0])
})

test('several are chosen over several pages, and a search forgets them', async () => {
  const { screen, chosen, tap } = await openPicker('store', true)
  // Here a second tap does take the choice back, which leaves P1. The search then drops P1, even
  // though its text is empty.
  tap(0, 1, 1)
  emit('runsearch', { model: 'prodListPage', searchText: '' })
  await settled()
  tap(2)
  server.answers.queryPickerProds = ok([{ id: 'P4', prodId: 'P4' }])
  screen.searchMore()
  await settled()
  // The second page is appended, so P4 is at index 3, and P3 from the first page is still chosen.
  tap(3)
  screen.confirm()
  expect(chosen).toEqual([['P3', 'P4']])
})

/*
 * Tests the product side of the pickers: quantity lists, the price and quantity sheet and the
 * organisation tree. The controllers run without a page: a test fills `root`, starts the
 * controller on a layer of it and then acts on the screen object as a user would. Replies come
 * from a mocked `http`, and events land in the shared `answers`.
 */
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { emit, on } from '@/app/events'
import { createStack } from '@/app/stack'
import { layer, root } from '@/app/state'
import { nodesOf, openBranches } from './orgTree'
import { pickController, type PickScreen } from './pick.controller'
import { ChangePriceQtyPicker, quotePriceAndQtyCtrl, type PriceQtySheet } from './priceQty'
import { quantityPickers, stepped, totalOf } from './quantities'
import type { OrgRow, QuantityRow } from './rows'

/**
 * Vitest moves `vi.mock` above the imports, so the mock it uses must be hoisted too, or it would
 * not exist yet when the factory runs.
 */
const server = vi.hoisted(() => ({ get: vi.fn<(url: string, params: object) => Promise<unknown>>() }))
// Only `http` is replaced; the module's other exports stay real.
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))

const answers: unknown[] = []
// Emptied in place, because the listeners push into this very array.
beforeEach(() => void (answers.length = 0))

test('quantities: the lines of the caller come in, typed ones outlast the next page, a line set to 0 is answered', async () => {
  // The price has three decimals to show where rounding happens: the total below expects 2.35 for
  // a piece, not 2.346.
  const page = (...ids: string[]) => ({ success: true, result: ids.map((id) => ({ id, promoPrice: 2.346, pageSize: 3 })) })
  server.get.mockResolvedValueOnce(page('a', 'b', 'c')).mockResolvedValueOnce(page('d'))
  const stack = createStack()
  stack.pushPath('page')
  // Does by hand what `openPicker` does, and before the controller starts, since `takeLaunch`
  // reads event and stack just once.
  Object.assign(root, { selectType: 'testQuantities', pickNavigator: stack, pickListParamAccountId: 'A1' })
  // Line d is not on the first page, so its quantity has to wait for the second. It is a string
  // here but is answered as the number 2.
  root.currentSelectProdList = [{ prodId: 'a', qty: 5 }, { prodId: 'd', qty: '2' }]
  const screen = layer<PickScreen<QuantityRow>>(root)
  // No component provides a scope here. This one is never stopped, so the picker counts as open
  // until `confirm`.
  effectScope(true).run(() => {
    on('testQuantities' as never, (rows) => answers.push(rows))
    pickController(screen, quantityPickers['product.more.pick'])
  })
  await vi.waitFor(() => expect(screen.rows()).toHaveLength(3))
  expect(server.get.mock.lastCall![1]).toMatchObject({ accntId: 'A1' })
  expect(screen.rows()[0]).toMatchObject({ qty: 5, isSelected: 'Y' })
  screen.rows()[0]!.qty = 0
  screen.rows()[1]!.qty = 3
  screen.searchMore()
  await vi.waitFor(() => expect(screen.rows()).toHaveLength(4))
  // Line a adds nothing at 0, b adds 3 pieces and d adds 2: 5 × 2.35 = 11.75. Rounding only the
  // sum would give 11.73.
  expect(totalOf(screen.rows())).toBe(2.35 * 5)
  screen.confirm()
  // One event with three rows. Line a came in with 5, so its 0 must reach the caller; c never had
  // a quantity and is left out.
  expect(answers).toEqual([[
    expect.objectContaining({ id: 'a', qty: 0 }), expect.objectContaining({ id: 'b', qty: 3 }), expect.objectContaining({ id: 'd', qty: 2 }),
  ]])
})

// An empty field counts as 0, a typed '3' is added to as a number, and no step goes below 0.
test.each<[qty: number | string, by: 1 | -1, now: number]>([[0, -1, 0], ['', 1, 1], ['3', 1, 4], [3, -1, 2]])(
  'a step from %j by %d gives %d',
  (qty, by, now) => expect(stepped(qty, by)).toBe(now),
)

test('a search for products looks beyond the account and begins at 0', async () => {
  server.get.mockResolvedValue({ success: true, result: [{ id: 'a' }] })
  const screen = layer<PickScreen<QuantityRow>>(root)
  effectScope(true).run(() => pickController(screen, quantityPickers['product.more.pick']))
  emit('runsearch', { model: 'productMorePickController', searchText: '酸奶' })
  await vi.waitFor(() => expect(screen.rows()[0]).toMatchObject({ id: 'a', qty: 0 }))
  // `toEqual` rather than `toMatchObject`, so that an `accntId` sent along would fail the test.
  expect(server.get.mock.lastCall![1]).toEqual({ searchText: '酸奶', currentCount: 0, totalFlag: false })
})

/**
 * The picker call must come before the controller, which reads its starting values from `root`.
 */
function openSheet(listPrice: number, price: number) {
  const stack = createStack()
  effectScope(true).run(() => on('testPrice' as never, (answer) => answers.push(answer)))
  ChangePriceQtyPicker(stack, 'testPrice' as never, listPrice, price, 4, 'P1', 'Y')
  const screen = layer<PriceQtySheet>(root)
  quotePriceAndQtyCtrl(screen)
  return { screen, stack }
}

test('the price sheet answers what it was given, or a factor of the list price', () => {
  const { screen, stack } = openSheet(12.5, 10)
  // 10 / 12.5 = 0.8, and 10 × 4 = 40.
  expect(screen.result()).toEqual({ newprice: 10, qty: 4, oldprice: 12.5, prodId: 'P1', discount: 0.8, total: 40 })
  screen.priceQtyResult.newprice = ''
  expect(screen.result().total).toBeNaN()
  // 12.5 × 0.9 gives the string '11.25', which `result` reads back as a number: 11.25 × 4 = 45.
  screen.setFactor(0.9)
  screen.confirm()
  expect(answers).toEqual([{ newprice: '11.25', qty: 4, oldprice: 12.5, prodId: 'P1', discount: 0.9, total: 45 }])
  expect(stack.pages).toHaveLength(0)
})

test('the organisation tree grows from the own organisation and leaves out what hangs nowhere', () => {
  const org = (id: string, parentOrgId: string) => ({ id, orgName: id, parentOrgId }) as OrgRow
  // `above` is the parent of `own` but is not drawn, nor is the second b, which would put b
  // beneath itself by way of c.
  const nodes = nodesOf([org('own', 'above'), org('b', 'own'), org('c', 'b'), org('above', 'top'), org('d', 'own'), org('b', 'c')], 'own')
  const drawn = (...closed: string[]) => openBranches(nodes, new Set(closed)).map(({ path }) => path)
  expect(drawn()).toEqual(['own', 'own/b', 'own/b/c', 'own/d'])
  // Closing takes a path, not an id: b itself stays and only c below it goes.
  expect(drawn('own/b')).toEqual(['own', 'own/b', 'own/d'])
})

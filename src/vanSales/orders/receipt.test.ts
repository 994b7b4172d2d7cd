/*
 * Pins the receipt's layout as exact positions, then the hand-over to the printer. `receipt`
 * builds the elements from a made-up order, and `written` turns each into one string of text,
 * place and size, so a shifted coordinate shows up as a changed string. Unit and order type names
 * are looked up in `root.lov`, which the first test fills.
 */
import { expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import { NotAvailable } from '@/platform/phone'
import { print, type PrintElement } from '@/platform/printer'
import type { VanOrder } from '../records'
import { ADMINISTRATOR, DRIVER, receipt } from './receipt'

/**
 * HE has no entry in `root.lov` and is expected to print as it stands, while BOX becomes 箱.
 */
const line = {
  prodId: 'P', itemType: 'Sales Products', prodName: '鲜牛奶', prodNum: 2, prodUnit: 'BOX', prodSubNum: 3, prodSubUnit: 'HE', minUnitprice: '5.50',
  promoTotalAmount: '148.50',
} as const
/**
 * A return order: its amounts are negative, but the receipt has to show them positive. `more` is
 * spread last, so it can also blank a field by passing undefined.
 */
const order = (lines: number, more = {}): VanOrder => ({
  id: 'O1', orderNo: 'CX0001', orderStatus: 'Closed', orderType: 'Return Car Order', acctName: '长沙乳品', dotName: '便民超市', created: '2026-12-25 08:30:00',
  contactTel: '13800000000', actualAmount: '-148.50', afterAmount: '-90.00', payMethod: 'Cash', submiter: '张伟', carNumber: '湘A12345', comments: ' ',
  orderItemList: Array.from({ length: lines }, () => ({ ...line })), ...more,
})
/** An element as one line: what, where, how large. */
const written = (e: PrintElement) => (e.type === 'line' ? `— ${e.x_start},${e.y_start}` : `${e.text} ${e.x_start},${e.y_start} ${e.width}x${e.height} ${e.font_size}`)

test('the receipt stands twice on one page, to the point', () => {
  root.lov = {
    QZ_FORC_UNIT_TYPE: [{ type: 'QZ_FORC_UNIT_TYPE', val: 'BOX', name: '箱' }],
    QZ_SALES_ORDER_TYPE: [{ type: '', val: 'Return Car Order', name: '车销退货订单' }],
  }
  const { elements, page } = receipt(order(1), DRIVER)
  expect(elements.slice(0, 22).map(written)).toEqual([
    '长沙乳品 20,50 500x100 3',
    '购货单位：便民超市 20,100 500x50 2',
    '日期：2026-12-25 08:30:00 20,130 500x50 2',
    '订单类型：车销退货订单 20,160 500x50 2',
    '订单编号：CX0001 20,190 500x50 2',
    '电话：13800000000 20,220 500x50 2',
    '合计：148.5元 20,250 250x50 2',
    '订单实际金额：90元 270,250 250x50 2',
    '— 0,290',
    '— 0,310',
    '鲜牛奶 20,330 500x50 2',
    '2箱3HE 20,385 230x50 2',
    '5.50元/HE 200,385 120x50 2',
    '小计：148.5元 380,385 200x50 2',
    '— 0,425',
    '— 0,445',
    '现金收款：90元 20,465 500x50 2',
    '送货人：张伟 20,495 250x50 2',
    '车牌号：湘A12345 270,495 250x50 2',
    '备注： 20,525 500x50 2',
    '验收人签字： 20,555 500x50 2',
    '— 0,690',
  ])
  // With one line a copy has 21 elements, so index 21 is the rule between the copies and the
  // second copy starts at 22, moved down by 690.
  expect(elements.slice(22)).toEqual(elements.slice(0, 21).map((e) => ({ ...e, y_start: e.y_start + 690 })))
  expect([elements.length, elements[21], page]).toEqual([
    43, { type: 'line', x_start: 0, y_start: 690, is_dashed: false }, { height: 1440, skipToNextPart: false, printInVertical: true },
  ])
})

test('it grows with its lines; on account, and for the administrator, some words differ', () => {
  const { elements, page } = receipt(order(3, { payMethod: 'Acount', acctParentName: '湘江经销', submiter: undefined }), ADMINISTRATOR)
  const texts = elements.map(written)
  // Two more lines add 4 elements each to both copies: 2 × 29 + 1 = 59. The height grows by 2 ×
  // 160, from 1440 to 1760.
  expect([texts.length, page]).toEqual([59, { height: 1760, width: 600, skipToNextPart: false, printInVertical: true }])
  // Index 24 is the payment text below three lines: its foot is 425 + 160 = 585, and 40 further
  // down gives 625. Index 29 is the rule between the copies, at 690 + 160.
  expect([texts[0], texts[7], texts[24], texts[25], texts[29]]).toEqual([
    '湘江经销 20,50 500x100 3', '实际金额：90元 270,250 300x50 2', '账期：90元 20,625 500x50 2', '送货人： 20,655 250x50 2', '— 0,850',
  ])
})

test('the printer gets page and elements, and its own words tell why it failed', async () => {
  const job = receipt(order(1), ADMINISTRATOR)
  // No `QRPrinter` exists yet, so this has to come before the stub below.
  await expect(print(job.elements, job.page)).rejects.toThrow(NotAvailable)
  const printEntity = { print: vi.fn((_elements: unknown, done: () => void) => done()) }
  vi.stubGlobal('QRPrinter', { printEntity })
  await print(job.elements, job.page)
  // The page settings are expected on `printEntity` itself, beside its own `print`; only the
  // elements travel as an argument.
  expect([printEntity.print.mock.calls[0]![0], printEntity]).toEqual([job.elements, { ...job.page, print: printEntity.print }])
  printEntity.print.mockImplementation(((_: unknown, _done: () => void, failed: (reason: string) => void) => failed('缺纸')) as never)
  await expect(print(job.elements, job.page)).rejects.toThrow('缺纸')
  vi.unstubAllGlobals()
})

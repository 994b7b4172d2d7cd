/*
 * Turns a van order into positioned print elements and the page they need. `receipt` has `copy`
 * lay out one copy from fixed coordinates, which `goods` fills in for each product line, and then
 * repeats those elements further down. The coordinates are those of an order with one line; each
 * further line moves what follows it by `LINE`. The edition passed in changes only a label, its
 * width and the page width.
 */
import { ABS, isEmpty } from '@/app/helpers'
import { unitText } from '@/goods/lines'
import type { PrintElement, PrintLine, PrintPage, PrintText } from '@/platform/printer'
import { getlov } from '@/services/lov'
import type { VanLine, VanOrder } from '../records'

// The receipt that the outlet gets: two copies on one page, one for each side.

/** Where the two editions differ. */
interface Edition {
  /** Before the amount that the outlet pays, and how wide that text may get. */
  paid: string
  paidWidth: number
  /**
   * Left out, the page gets no `width` key at all.
   */
  pageWidth?: number
}

export const DRIVER: Edition = { paid: '订单实际金额：', paidWidth: 250 }
export const ADMINISTRATOR: Edition = { paid: '实际金额：', paidWidth: 300, pageWidth: 600 }

/** Without its sign, and no longer than it must be: 90.00 is 90. */
export const plainAmount = (amount: unknown): number => ABS(Number(amount) || 0)

/**
 * The parent dealer wins where it is filled in. The stored order's `goCarLook` puts `acctName` in
 * that field, so from there the order's own dealer is printed.
 */
export const dealerName = ({ acctParentName, acctName }: VanOrder): string => (isEmpty(acctParentName) ? acctName : acctParentName) ?? ''

/** Each line takes so much of the page. */
const LINE = 80

/**
 * Null and undefined words print as nothing, so a missing driver leaves just the label; a count of
 * 0 is still printed.
 */
const text = (words: unknown[], x_start: number, y_start: number, width = 500, height = 50, font_size = 2): PrintText => ({
  type: 'input_text', text: words.map((word) => word ?? '').join(''), x_start, y_start, width, height, font_size,
})
const rule = (y_start: number): PrintLine => ({ type: 'line', x_start: 0, y_start })

/**
 * `y` is the top of the product's name; counts, unit price and subtotal share a row 55 below it.
 */
const goods = (line: VanLine, y: number): PrintElement[] => [
  text([line.prodName], 20, y),
  text([line.prodNum, unitText(line.prodUnit), line.prodSubNum, unitText(line.prodSubUnit)], 20, y + 55, 230),
  text([line.minUnitprice, '元/', unitText(line.prodSubUnit)], 200, y + 55, 120),
  text(['小计：', plainAmount(line.promoTotalAmount), '元'], 380, y + 55, 200),
]

/**
 * Comments of blanks only are dropped, so the label stands alone. 'Acount' is the stored spelling
 * of the payment method and has to be matched as it is.
 */
function copy(order: VanOrder, lines: readonly VanLine[], { paid, paidWidth }: Edition): PrintElement[] {
  // One line puts the foot at 425, three at 585. An empty order moves it up to 345, still below
  // the rule at 310.
  const foot = 425 + LINE * (lines.length - 1)
  const amount = plainAmount(order.afterAmount)
  return [
    text([dealerName(order)], 20, 50, 500, 100, 3),
    text(['购货单位：', order.dotName], 20, 100),
    text(['日期：', order.created], 20, 130),
    text(['订单类型：', getlov(order.orderType, 'QZ_SALES_ORDER_TYPE')], 20, 160),
    text(['订单编号：', order.orderNo], 20, 190),
    text(['电话：', order.contactTel], 20, 220),
    text(['合计：', plainAmount(order.actualAmount), '元'], 20, 250, 250),
    text([paid, amount, '元'], 270, 250, paidWidth),
    rule(290),
    rule(310),
    ...lines.flatMap((line, i) => goods(line, 330 + LINE * i)),
    rule(foot),
    rule(foot + 20),
    text([order.payMethod === 'Acount' ? '账期' : '现金收款', '：', amount, '元'], 20, foot + 40),
    text(['送货人：', order.submiter], 20, foot + 70, 250),
    text(['车牌号：', order.carNumber], 270, foot + 70, 250),
    text(['备注：', order.comments?.trim() && order.comments], 20, foot + 100),
    text(['验收人签字：'], 20, foot + 130),
  ]
}

export function receipt(order: VanOrder, edition: Edition): { elements: PrintElement[]; page: PrintPage } {
  const lines = order.orderItemList ?? []
  const longer = LINE * (lines.length - 1)
  const first = copy(order, lines, edition)
  // Moves new objects, so the first copy keeps its places. The offset is that of the rule between
  // the copies: 690 for one line, 850 for three.
  const second = first.map((element) => ({ ...element, y_start: element.y_start + 690 + longer }))
  return {
    elements: [...first, { ...rule(690 + longer), is_dashed: false }, ...second],
    page: {
      height: 2 * (720 + longer),
      ...(edition.pageWidth && { width: edition.pageWidth }),
      skipToNextPart: false,
      printInVertical: true,
    },
  }
}

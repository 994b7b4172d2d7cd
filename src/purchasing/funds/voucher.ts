import type { PrintElement, PrintPage } from '@/platform/printer'
import { getlov } from '@/services/lov'
import type { Receipt } from './records'

// The voucher of a receipt as the printer gets it: one copy for the outlet, one for the dealer.

/** Height of one copy. */
const COPY = 800

const rule = (y_start: number): PrintElement => ({ type: 'line', x_start: 0, y_start, is_dashed: true })
const text = (words: unknown[], x_start: number, y_start: number, width: number, height: number, font_size: number): PrintElement => ({
  type: 'input_text', text: words.map((word) => word ?? '').join(''), width, height, font_size, x_start, y_start,
})

/** The rows of the voucher, with their labels as they are printed. */
const rowsOf = (receipt: Receipt): unknown[][] => [
  ['付 款 方：', receipt.storeName],
  ['网点地址：', receipt.storeAddr],
  ['收款时间：', receipt.created],
  ['收款编码：', receipt.receiptNo],
  ['收款方式：', getlov(receipt.payMethod, 'QZ_PAYMENT_METHOD')],
  ['本次收款：', receipt.receiptAmount, ' 元'],
  ['减免金额：', receipt.reliefAmount, ' 元'],
  ['实收金额：', receipt.payAmount, ' 元'],
  ['收款备注：', receipt.comments],
]
const BOLD = 5

export function voucher(receipt: Receipt): { elements: PrintElement[]; page: PrintPage } {
  const [dealerName, payAmount] = [receipt.dealerName ?? '', receipt.payAmount ?? '']
  const copy: PrintElement[] = [
    // Centred by their number of characters.
    text([dealerName], (((17 - dealerName.length) / 2) * 600) / 18, 50, 600, 60, 3),
    text([payAmount, ' 元'], (((20 - String(payAmount).length) / 2) * 600) / 24, 110, 600, 60, 4),
    rule(170),
    ...rowsOf(receipt).map((words, at) => ({ ...text(words, 20, 190 + 40 * at, 560, 40, 2), ...(at === BOLD && { is_bold: true }) })),
    rule(555),
    text(['签 名 栏：'], 20, 565, 570, 100, 2),
    rule(750),
  ]
  return {
    elements: [...copy, ...copy.map((element) => ({ ...element, y_start: element.y_start + COPY }))],
    page: { height: 2 * COPY, skipToNextPart: false, printInVertical: true },
  }
}

import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { getDateForNDay, isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { cents, money } from '@/goods/amounts'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import type { Receivables } from './receivables.controller'
import type { Receipt } from './records'

export interface ReceiptEntry extends Pick<Receivables, 'fundManageItem' | 'fundManageNavigator'> {
  registrationReceiptsNavigator: PageStack
  receiptItem: Receipt
  /** The receipt that the voucher over this page shows. */
  registrationReceipts: Receipt
  typeAmount(field: Amount, text: string): void
  save(): Promise<void>
}

export type Amount = 'receiptAmount' | 'payAmount'

/** What remains of a typed amount: digits and one point, with two decimals at the most, and no zeros in front of a whole one. */
export function cleanAmount(text: string): string {
  const [whole = '', ...decimals] = text.replace(/[^\d.]/g, '').split('.')
  if (!decimals.length) return whole && String(Number(whole))
  return `${whole}.${decimals.join('').slice(0, whole ? 2 : undefined)}`
}

const isPlain = (value: unknown) => /^\d+(\.\d+)?$/.test(String(value))

/** A whole amount is a number, any other the text that was typed. */
const stored = (text: string) => (text === '' || text.includes('.') ? text : Number(text))

/** An amount left half typed, made whole: ".5" is 0.50, and "." is nothing. */
const settled = (value: Receipt[Amount]) => (isPlain(value) || isEmpty(value) ? value : value === '.' ? '' : money(value))

/** Records money received from an outlet. */
export function registrationReceiptsController(screen: ReceiptEntry): void {
  const { storeId, storeName, storeAddr, parentAcctId, parentAcctName } = screen.fundManageItem
  const stack = (screen.registrationReceiptsNavigator = createStack())
  screen.receiptItem = {
    // The same for every attempt, so that the money counts once.
    id: getId(),
    storeId, storeName, storeAddr, parentAcctId, parentAcctName, payeeName: root.user.name, receiptDate: getDateForNDay(0),
    receiptAmount: '', reliefAmount: 0, payAmount: '', payAccount: '', receiveAccount: '', orderId: '', payMethod: 'Cash', comments: '',
  } as Receipt

  function change(field: Amount, value: Receipt[Amount]) {
    const item = screen.receiptItem
    if (item[field] === value) return
    item[field] = value
    if (field === 'receiptAmount') item.payAmount = value
    if (isPlain(item.receiptAmount) && isPlain(item.payAmount)) item.reliefAmount = cents(cents(item.receiptAmount) - cents(item.payAmount))
  }
  screen.typeAmount = (field, text) => change(field, stored(text))

  screen.save = async () => {
    const { payAmount } = screen.receiptItem
    change('receiptAmount', settled(screen.receiptItem.receiptAmount))
    change('payAmount', settled(payAmount))
    const body = { ...screen.receiptItem }
    if (isEmpty(body.receiptAmount)) return showAlert('请输入本次收款')
    if (isEmpty(body.payAmount)) return showAlert('请输入实际收款')
    if (isEmpty(body.payMethod)) return showAlert('请选择收款方式')
    const saved = await runAction({ path: '/qz/receipt/insert', body, done: '提交成功!', refused: '新建失败:', failed: '系统错误！' })
    if (!saved) return
    emit('initFundManageFlag', true)
    screen.registrationReceipts = body
    stack.pushPage('html/fundManage/receipt.voucher')
  }
}

import { createStack, type PageStack } from '@/app/stack'
import { money } from '@/goods/amounts'
import { runQuery } from '@/services/query'
import type { Receivables } from './receivables.controller'
import type { Receipt } from './records'

export interface Voucher extends Pick<Receivables, 'fundManageNavigator' | 'registrationReceipts'> {
  receiptVoucherNavigator: PageStack
  /** The server's record is on show: only that has a number and may be printed. */
  isLoaded: boolean
  loadReceipt(): Promise<void>
}

/** A receipt as the server keeps it. */
export function receiptVoucherController(screen: Voucher): void {
  screen.receiptVoucherNavigator = createStack()
  screen.isLoaded = false
  const { id: Id } = screen.registrationReceipts
  screen.loadReceipt = async () => {
    const reply = await runQuery<Receipt>({ path: '/qz/receipt/queryById', params: { Id }, refused: '获取数据失败:', failed: '系统错误！' })
    if (!reply) return
    const { payAmount, receiptAmount, reliefAmount } = reply.result
    screen.registrationReceipts = {
      ...reply.result, payAmount: money(payAmount), receiptAmount: money(receiptAmount), reliefAmount: money(reliefAmount),
    }
    screen.isLoaded = true
  }
  void screen.loadReceipt()
}

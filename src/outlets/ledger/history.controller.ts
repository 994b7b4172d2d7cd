import type { PageData } from '@/app/state'
import type { OfRecord } from '@/records/collecting'
import type { Envelope } from '@/services/http'
import type { PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { Ledger, LedgerDay, LedgerLine } from './ledgers'

export interface History {
  days: Pick<PageInfo<LedgerDay>, 'list' | 'isLoadingFlag' | 'endMessage' | 'hasFailed'>
  load(): Promise<void>
}

export function historyController(screen: History & PageData<OfRecord<LedgerLine>>, { inventoryType, history }: Ledger): void {
  const { acctId, prodId } = screen.pageData.record
  screen.load = async () => {
    screen.days = { list: [], isLoadingFlag: true, endMessage: '', hasFailed: false }
    const reply = await runQuery<unknown, Envelope & { rows?: LedgerDay[] }>({
      path: '/qz/kaSaleStorage/querySaleStorageHistory',
      params: { acctId, inventoryType, prodId },
      refused: history.refused,
      failed: history.failed,
    })
    screen.days = { list: reply?.rows ?? [], isLoadingFlag: false, endMessage: '无记录', hasFailed: !reply }
  }
  void screen.load()
}

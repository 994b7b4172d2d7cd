/*
 * Shows what was reported for one product of an account, day by day. Days handed over with the
 * page are shown as they are and nothing is asked of the server; otherwise the history is queried
 * on opening, and load can be called again.
 */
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

/** The product, and its days where the phone itself has them. */
export type OfProduct = OfRecord<LedgerLine> & { rows?: LedgerDay[] }

export function historyController(screen: History & PageData<OfProduct>, { inventoryType, history }: Ledger): void {
  const { record, rows } = screen.pageData
  const { acctId, prodId } = record
  screen.load = async () => {
    screen.days = { list: [], isLoadingFlag: true, endMessage: '', hasFailed: false }
    const reply = await runQuery<unknown, Envelope & { rows?: LedgerDay[] }>({
      path: '/qz/kaSaleStorage/querySaleStorageHistory',
      params: { acctId, inventoryType, prodId },
      refused: history.refused,
      failed: history.failed,
    })
    // A failed query and a product without days both give an empty list; hasFailed tells them
    // apart.
    const list = reply?.rows ?? []
    screen.days = { list, isLoadingFlag: false, endMessage: list.length ? '' : '无记录', hasFailed: !reply }
  }
  // The phone doesn't keep the unit: KA stores have but one.
  if (rows) {
    // An empty array counts as handed over too and shows 0条. The unit given here is a default: a
    // day with its own minUnit keeps that.
    const list = rows.map((day) => ({ minUnit: '提', ...day }))
    screen.days = { list, isLoadingFlag: false, endMessage: `${list.length}条 ,加载完毕`, hasFailed: false }
  } else void screen.load()
}

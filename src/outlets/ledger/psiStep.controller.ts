import { on } from '@/app/events'
import { createStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import type { AtAccount, CollectingOpener } from '@/records/collecting'
import { pageInfo, queryNextPageInfo, queryInto } from '@/services/page'
import { ledgers, type LedgerLine, type LedgerOpener } from './ledgers'

/** The ledger of the firm's products at the outlet that is visited. */
export interface PsiStep extends CollectingOpener, Pick<LedgerOpener, 'psiPageInfo'>, PageData<AtAccount> {
  queryPsi(): void
  searchMore(): void
  psiAddPro(): void
  goReport(line: LedgerLine): void
  goPsiHistory(line: LedgerLine): void
}

export function psiStepController(screen: PsiStep): void {
  const { accntItem } = screen.pageData
  const { inventoryType } = ledgers.products
  const stack = createStack()
  const load = (search = {}) => {
    const { params } = screen.psiPageInfo
    queryInto(screen, 'psiPageInfo', { ...screen.psiPageInfo, params: { ...params, ...search } })
  }
  Object.assign(screen, {
    currentItemNavigator: stack,
    psiPageInfo: pageInfo('/qz/kaSaleStorage/queryByExamplePage', { acctId: accntItem.acctId, inventoryType }),
    queryPsi: () => load(),
    searchMore: () => void (screen.psiPageInfo = queryNextPageInfo(screen.psiPageInfo)),
    psiAddPro: () => stack.pushPage('html/kaStore/add.product.list.psi', { accntItem }),
    goReport: (record) => stack.pushPage('html/kaStore/psi.report', { accntItem, record }),
    goPsiHistory: (record) => stack.pushPage('html/kaStore/psi.history', { accntItem, record }),
    addBack() {
      stack.popPage()
      load()
    },
  } satisfies Partial<PsiStep>)
  on('runsearch', ({ model, searchText }) => {
    if (model === 'psiList') load({ searchText, security: 'my' })
  })
  load()
}

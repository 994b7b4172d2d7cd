/*
 * Shows the lines of the products ledger for the outlet of a visit, and opens the pages for adding
 * products, reporting and history on a stack of its own. Each reload goes through one function
 * that merges new params into those of the last query, so the outlet and the ledger stay fixed
 * while a search changes the rest. When one of those pages calls addBack, it is popped and the
 * list is loaded again.
 */
import { on } from '@/app/events'
import { createStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import type { AtAccount, CollectingOpener } from '@/records/collecting'
import { pageInfo, queryInto, queryNextPageInfo, type PageInfo } from '@/services/page'
import { ledgers, type LedgerLine } from './ledgers'

/**
 * Both opens the page and lets addBack recognise it, so the two must use the same path.
 */
const ADD = 'html/kaStore/add.product.list.psi'

/** The ledger of the firm's products at the outlet that is visited. */
export interface PsiStep extends CollectingOpener, PageData<AtAccount> {
  psiPageInfo: PageInfo<LedgerLine>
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
  // Called without an argument it repeats the last query, search text included.
  const load = (search = {}) => {
    const { params } = screen.psiPageInfo
    queryInto(screen, 'psiPageInfo', { ...screen.psiPageInfo, params: { ...params, ...search } })
  }
  Object.assign(screen, {
    currentItemNavigator: stack,
    psiPageInfo: pageInfo('/qz/kaSaleStorage/queryByExamplePage', { acctId: accntItem.acctId, inventoryType }),
    queryPsi: () => load(),
    searchMore: () => void (screen.psiPageInfo = queryNextPageInfo(screen.psiPageInfo)),
    psiAddPro: () => stack.pushPage(ADD, { accntItem }),
    goReport: (record) => stack.pushPage('html/kaStore/psi.report', { accntItem, record }),
    goPsiHistory: (record) => stack.pushPage('html/kaStore/psi.history', { accntItem, record }),
    // The top page has to be looked at before it is popped. After a report the search text is
    // kept.
    addBack() {
      // What was added may not hold the text.
      if (stack.pages.at(-1)?.path === ADD) delete screen.psiPageInfo.params.searchText
      stack.popPage()
      load()
    },
  } satisfies Partial<PsiStep>)
  on('runsearch', ({ model, searchText }) => {
    if (model === 'psiList') load({ searchText, security: 'my' })
  })
  load()
}

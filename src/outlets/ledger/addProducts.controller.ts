import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { root, type PageData } from '@/app/state'
import type { AtAccount, CollectingOpener } from '@/records/collecting'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryWholeList, type PageInfo } from '@/services/page'
import type { Ledger, LedgerOpener, Offered } from './ledgers'

export interface AddProducts extends CollectingOpener, LedgerOpener, PageData<AtAccount> {
  products: PageInfo<Offered>
  reload(): void
  searchMore(): void
  /** Valid, and without a line so far. */
  canAdd(product: Offered): boolean
  add(): Promise<void>
}

/** Opens ledger lines for the products that the user chooses. */
export function addProductsController(screen: AddProducts, { products }: Ledger): void {
  const { accntItem } = screen.pageData
  const show = (state: PageInfo<Offered>) => void (screen.products = state)
  const load = (search = {}) => queryWholeList(pageInfo<Offered>(products.path, { ...products.params(accntItem), ...search }), show)
  const isListed = ({ id }: Offered) => products.list !== undefined && screen[products.list].list.some(({ prodId }) => prodId === id)

  Object.assign(screen, {
    reload: load,
    searchMore: () => show(queryNextPageInfo(screen.products)),
    canAdd: (product) => products.isValid(product) && !isListed(product),
    async add() {
      const chosen = screen.products.list.filter(({ selectedFlag }) => selectedFlag)
      if (!chosen.length) return showAlert('请选择商品')
      const { acctId, orgId } = accntItem
      const line = { addStatus: false, ...products.line, acctId, orgId, postnId: root.user.postn_id }
      const saved = await runAction({
        path: '/qz/kaSaleStorage/batchInsert',
        body: chosen.map(({ id: prodId, ...product }) => ({ ...product, prodId, ...line })),
        refused: products.refused,
        failed: '系统错误',
      })
      if (!saved) return
      screen.addBack('psi')
      showAlert('提交成功')
    },
  } satisfies Partial<AddProducts>)

  on('runsearch', ({ model, searchText }) => {
    if (model === 'prodListPage') load({ searchText, security: screen.security })
  })
  load()
}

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

const EMPTY = { yesStock: 0, todayStock: 0, todayIn: 0, todayOut: 0, quantityIn: 0, quantityOut: 0, quantityStock: 0 }

/** Opens ledger lines for the products that the user chooses. */
export function addProductsController(screen: AddProducts, { inventoryType, list, products, refused }: Ledger): void {
  const { accntItem } = screen.pageData
  const show = (state: PageInfo<Offered>) => void (screen.products = state)
  const load = (search = {}) =>
    queryWholeList(pageInfo<Offered>(products.path, { ...products.params(accntItem), inventoryType, ...search }), show)

  Object.assign(screen, {
    reload: load,
    searchMore: () => show(queryNextPageInfo(screen.products)),
    canAdd: (product) => products.isValid(product) && !screen[list].list.some(({ prodId }) => prodId === product.id),
    async add() {
      const chosen = screen.products.list.filter(({ selectedFlag }) => selectedFlag)
      if (!chosen.length) return showAlert('请选择商品')
      const { acctId, orgId } = accntItem
      const line = { addStatus: false, ...EMPTY, acctId, inventoryType, orgId, postnId: root.user.postn_id }
      const saved = await runAction({
        path: '/qz/kaSaleStorage/batchInsert',
        body: chosen.map(({ id: prodId, ...product }) => ({ ...product, prodId, ...line })),
        refused,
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

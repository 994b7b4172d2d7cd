/*
 * Lets the user pick products and opens a ledger line for each of them in one request. Two lists
 * are loaded side by side: the products on offer, and the ledger's present lines, whose product
 * ids decide what may still be added. The choice is kept apart from both, so a search can replace
 * the products without losing it. Once the server accepts the lines, the choice goes back to the
 * opener through addBack.
 */
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { root, type PageData } from '@/app/state'
import type { AtAccount, CollectingOpener } from '@/records/collecting'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryWholeList, type PageInfo } from '@/services/page'
import type { Ledger, LedgerLine, Offered } from './ledgers'

export interface AddProducts extends CollectingOpener, PageData<AtAccount> {
  products: PageInfo<Offered>
  /** The ledger's lines, and once all are there the products that have one. */
  lines: PageInfo<LedgerLine>
  listed: Set<string> | undefined
  /** A search takes none of them away. */
  chosen: Offered[]
  reload(): void
  searchMore(): void
  /** Valid, and without a line so far. */
  canAdd(product: Offered): boolean
  isChosen(product: Offered): boolean
  choose(product: Offered): void
  add(): Promise<void>
}

/** Opens ledger lines for the products that the user chooses. */
export function addProductsController(screen: AddProducts, { inventoryType, products }: Ledger): void {
  const { accntItem } = screen.pageData
  const { acctId, orgId } = accntItem
  const show = (state: PageInfo<Offered>) => void (screen.products = state)
  const loadLines = () =>
    queryWholeList(
      pageInfo<LedgerLine>('/qz/kaSaleStorage/queryByExamplePage', { acctId, ...(inventoryType && { inventoryType }) }),
      (state) => (screen.lines = state),
      ({ list }) => (screen.listed = new Set(list.map(({ prodId }) => prodId))),
    )
  const load = (search = {}) => queryWholeList(pageInfo<Offered>(products.path, { ...products.params(accntItem), ...search }), show)

  Object.assign(screen, {
    listed: undefined,
    chosen: [],
    // The lines are asked for just as long as their ids are unknown; the products are loaded anew
    // each time.
    reload() {
      if (!screen.listed) loadLines()
      load()
    },
    // Without the ids no product can be added, so asking for more starts both loads again instead
    // of fetching a next page.
    searchMore: () => (screen.listed ? show(queryNextPageInfo(screen.products)) : screen.reload()),
    // Compared with false on purpose: while listed is undefined the result is undefined, and the
    // product is not yet offered.
    canAdd: (product) => products.isValid(product) && screen.listed?.has(product.id) === false,
    isChosen: ({ id }) => screen.chosen.some((each) => each.id === id),
    choose(product) {
      // Matched by id, since a search brings new objects for the same products. Choosing a product
      // twice takes it out again.
      screen.chosen = screen.isChosen(product) ? screen.chosen.filter(({ id }) => id !== product.id) : [...screen.chosen, product]
    },
    async add() {
      if (!screen.chosen.length) return showAlert('请选择商品')
      const line = { addStatus: false, selectedFlag: true, ...products.line, acctId, orgId, postnId: root.user.postn_id }
      const saved = await runAction({
        path: '/qz/kaSaleStorage/batchInsert',
        about: screen,
        body: screen.chosen.map(({ id: prodId, ...product }) => ({ ...product, prodId, ...line })),
        refused: products.refused,
        failed: '系统错误',
      })
      // The choice is left as it is, so the user can send the same products again.
      if (!saved) return
      screen.addBack('psi')
      showAlert('提交成功')
    },
  } satisfies Partial<AddProducts>)

  on('runsearch', ({ model, searchText }) => {
    if (model === 'prodListPage') load({ searchText, security: screen.security })
  })
  screen.reload()
}

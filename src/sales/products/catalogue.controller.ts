import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { showHeaderTab } from '@/lists/popovers'
import { getlov } from '@/services/lov'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { readCart, readFavourites } from './kept'
import { newProduct, type CatalogueProduct } from './product'

export const SEARCH_MODEL = 'prodList'
export const ALL_SERIES = '所有系列'

/** The filter as it is being entered. */
export interface Sift {
  prodSiftValue: string
  prodLowPrice: string
  prodHighPrice: string
}

export interface Catalogue extends BasicScreen {
  prodPageInfo: PageInfo<CatalogueProduct>
  productItem: CatalogueProduct | undefined
  productNavigator: PageStack
  /** The favourites are on show, in place of the server's list. */
  isColPage: boolean
  /** Pictures side by side, or one product below the other. */
  productGrid: boolean
  params: Sift
  initProd(): void
  /** What could not be loaded, with its search and filter; where they found nothing, everything. */
  reload(): void
  searchMore(): void
  prodShowHeaderTab(event: Event): void
  initCollect(): void
  showDetailProduct(product: CatalogueProduct): void
  addProduct(): void
  /** Empties the filter. */
  reSet(): void
  confirm(): void
}

const NO_SIFT: Sift = { prodSiftValue: '', prodLowPrice: '', prodHighPrice: '' }

export const seriesText = (series: string): string => getlov(series, 'PROD_MAT_SERIES') ?? ALL_SERIES

export function catalogueController(screen: Catalogue): void {
  const stack = createStack()
  BasicController(screen)
  // The views are those of the menu item; every one of them shows the whole catalogue.
  onViewChosen(screen, () => SEARCH_MODEL, () => undefined)
  readCart()

  const query = (params: Record<string, unknown>) => {
    screen.isColPage = false
    queryInto(screen, 'prodPageInfo', { ...pageInfo('/mobile/product/queryByExamplePage', params), scrolls: true })
  }
  const open = (product: CatalogueProduct) => {
    screen.productItem = product
    stack.pushPage('html/product/productDetail')
  }
  Object.assign(screen, {
    productNavigator: stack,
    productGrid: true,
    params: { ...NO_SIFT },
    initProd: () => query({ searchText: '' }),
    reload() {
      if (screen.isColPage) screen.initCollect()
      else if (screen.prodPageInfo.hasFailed) query(screen.prodPageInfo.params)
      else screen.initProd()
    },
    searchMore: () => void (screen.prodPageInfo = queryNextPageInfo(screen.prodPageInfo)),
    prodShowHeaderTab(event) {
      if (screen.CURRENT_TOP_SHOW.length > 1) showHeaderTab(event, SEARCH_MODEL, screen.currentvalue, screen.CURRENT_TOP_SHOW)
      screen.initProd()
    },
    initCollect() {
      const list = readFavourites()
      const count = String(list.length)
      screen.isColPage = true
      screen.prodPageInfo = {
        ...pageInfo<CatalogueProduct>(''), url: '', list, count, currentCount: list.length,
        endMessage: list.length ? `${count} of ${count}, 已经加载完毕` : '无记录',
      }
    },
    // The very row: what is changed there shows here at once.
    showDetailProduct: open,
    addProduct: () => open(newProduct()),
    reSet: () => void Object.assign(screen.params, NO_SIFT),
    confirm() {
      const { prodLowPrice: prodlowPrice, prodHighPrice: prodhighPrice, prodSiftValue: prodSelectPms } = screen.params
      const { searchText } = screen.prodPageInfo.params
      query({ ...(!isEmpty(searchText) && { searchText }), prodlowPrice, prodhighPrice, prodSelectPms })
    },
  } satisfies Partial<Catalogue>)
  on('runsearch', ({ model, searchText }) => model === SEARCH_MODEL && query({ searchText }))
  screen.initProd()
}

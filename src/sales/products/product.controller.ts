import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { passes } from '@/forms/checks'
import { BasicItemController, type ItemScreen } from '@/lists/basic'
import { returnTo } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { spliceOne } from '@/services/page'
import type { Catalogue } from './catalogue.controller'
import { addToCart, keepFavourite, readCart, readFavourites } from './kept'
import { CHECKS, newProduct, PRICED, type CatalogueProduct } from './product'

/** The catalogue below, where there is one. */
export type ProductOpener = Pick<Catalogue, 'prodPageInfo' | 'productNavigator' | 'isColPage' | 'initProd' | 'initCollect'>

export interface ProductDetail extends ItemScreen {
  productItem: CatalogueProduct
  productDetailNavigator: PageStack
  isCollect: boolean
  collectProduct(): void
  backToProductList(): void
  selectType(): Promise<void>
  insertOrUpdateProduct(): Promise<void>
  deleteProduct(): Promise<void>
  addToShoppingCart(): void
  goShopCart(): void
}

const UPSERT = '/mobile/product/upsert'

/** Opened by "+" in the main toolbar it has no catalogue below, and leads there. */
export function productController(screen: ProductDetail & ProductOpener, isPushed: boolean): void {
  const stack = createStack()
  BasicItemController(screen, { currentItemDataVar: 'productItem', defaultItemInfo: newProduct })
  const product = screen.productItem
  /** Kept for every attempt: where an answer is lost there is still only one product. */
  let newId = ''
  readCart()

  const leave = () => (isPushed ? screen.productNavigator.popPage() : returnTo('product'))
  /** The server has given a new picture an address. */
  const takePictures = ({ prodImgUrl, prodSmallImgUrl }: CatalogueProduct) => Object.assign(product, { prodImgUrl, prodSmallImgUrl })

  Object.assign(screen, {
    productDetailNavigator: stack,
    isCollect: readFavourites().some(({ id }) => id !== undefined && id === product.id),
    collectProduct() {
      if (!keepFavourite(product, !screen.isCollect)) return
      screen.isCollect = !screen.isCollect
      showAlert(screen.isCollect ? '收藏成功!' : '取消收藏成功!')
    },
    backToProductList() {
      if (isPushed && screen.isColPage) screen.initCollect()
      leave()
    },
    async selectType() {
      const model = await pick('prod.type.pick', stack, { currentSelectProdModel: product.prodModelId })
      if (model !== undefined) Object.assign(product, { prodModelId: model?.id ?? '', modelName: model?.modelName ?? '' })
    },
    async insertOrUpdateProduct() {
      if (!passes(product, CHECKS)) return
      const isNew = isEmpty(product.id)
      if (isNew) newId ||= getId()
      const reply = await runAction<CatalogueProduct>({
        path: UPSERT, body: { ...product, id: product.id || newId }, done: '保存成功!', refused: '保存失败:', failed: '系统错误！',
      })
      if (!reply) return
      if (!isNew) takePictures(reply.result)
      else if (isPushed) screen.initProd()
      leave()
    },
    async deleteProduct() {
      const { id } = product
      const reply = await runAction({
        method: 'GET', path: '/mobile/product/deleteById', body: { id }, done: '已删除', refused: '删除失败：', failed: '系统错误!',
      })
      if (!reply) return
      if (isPushed) spliceOne(screen.prodPageInfo, id)
      leave()
    },
    addToShoppingCart: () => void (passes(product, [PRICED]) && addToCart(product) && showAlert('添加成功')),
    goShopCart: () => stack.pushPage('html/order/shoppingCartList'),
  } satisfies Partial<ProductDetail>)

  on('oneImagePickServiceBack', async (picture) => {
    product.prodImgUrl = picture
    // That of a new product goes with its first save.
    if (isEmpty(product.id)) return
    const reply = await runAction<CatalogueProduct>({
      path: UPSERT, about: product, body: product, done: '更新成功!', refused: '更新失败:', failed: '系统错误！',
    })
    if (reply) takePictures(reply.result)
  })
}

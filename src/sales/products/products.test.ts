import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { emit, on } from '@/app/events'
import { root } from '@/app/state'
import { getItem, setItem } from '@/platform/storage'
import { asked, ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { AT_LEAST_ONE, cartController, totalOf, type ShopCart, type ShopLine } from './cart.controller'
import { casesController, type Cases } from './cases/cases.controller'
import { catalogueController, type Catalogue } from './catalogue.controller'
import { addToCart, keepFavourite, readCart, readFavourites } from './kept'
import { personalProductsController, type PersonalProducts } from './personal.controller'
import type { CatalogueProduct } from './product'
import { productController, type ProductDetail, type ProductOpener } from './product.controller'

const MILK: CatalogueProduct = {
  id: 'M', prodName: '牛奶', prodCode: '1', factoryPrice: 1, price: 3, promoPrice: 2.5, prodGroup: 'Normal', prodMatSeries: 'Normal', batteryType: 'New',
}
const page = (count: number, more = {}) => ok(Array.from({ length: count }, (_, i) => ({ ...MILK, id: `P${i}`, pageSize: 2, ...more })))

beforeEach(() => {
  localStorage.clear()
  server.answers.queryByExamplePage = page(2)
})

async function openCatalogue() {
  const screen = open<Catalogue>(catalogueController)
  await settled()
  return screen
}
const openProduct = (catalogue: Catalogue, product?: CatalogueProduct) => {
  if (product) catalogue.showDetailProduct(product)
  else catalogue.addProduct()
  return open((screen: ProductDetail & ProductOpener) => productController(screen, true), {}, catalogue)
}
const listed = () => server.sentTo('queryByExamplePage')

test('a filter keeps the search text and holds for further pages; a search ends it', async () => {
  const screen = await openCatalogue()
  emit('runsearch', { model: 'prodList', searchText: '奶' })
  await settled()
  Object.assign(screen.params, { prodSiftValue: 'Yogurt', prodHighPrice: '5' })
  screen.confirm()
  await settled()
  screen.searchMore()
  const sift = { searchText: '奶', prodSelectPms: 'Yogurt', prodlowPrice: '', prodhighPrice: '5' }
  expect(listed().slice(-2)).toMatchObject([{ ...sift, currentCount: 0 }, { ...sift, currentCount: 2 }])
  emit('runsearch', { model: 'prodList', searchText: '酸' })
  expect(listed().at(-1)).not.toHaveProperty('prodSelectPms')
})

test('what failed is asked for again as it was; where nothing was found, everything is', async () => {
  const screen = await openCatalogue()
  delete server.answers.queryByExamplePage
  emit('runsearch', { model: 'prodList', searchText: '奶' })
  await settled()
  server.answers.queryByExamplePage = ok([])
  screen.reload()
  await settled()
  screen.reload()
  expect(listed().slice(1).map(({ searchText }) => searchText)).toEqual(['奶', '奶', ''])
})

test('favourites are those of the phone, and a product that is none any more is gone on the way back', async () => {
  const screen = await openCatalogue()
  keepFavourite(MILK, true)
  screen.initCollect()
  expect([screen.isColPage, screen.prodPageInfo.list, listed().length]).toEqual([true, [MILK], 1])
  const detail = openProduct(screen, screen.prodPageInfo.list[0])
  detail.collectProduct()
  detail.backToProductList()
  expect([screen.prodPageInfo.list, screen.productNavigator.pages, getItem('Quor_product_json_string')]).toEqual([[], [], ''])
  emit('runsearch', { model: 'prodList', searchText: '' })
  expect(screen.isColPage).toBe(false)
})

test('a product says what it lacks, one thing after the other, and costs something', async () => {
  const detail = openProduct(await openCatalogue())
  const { id: _, ...full } = MILK
  for (const [field, value] of Object.entries({ ...full, price: '0' })) {
    await detail.insertOrUpdateProduct()
    Object.assign(detail.productItem, { [field]: value })
  }
  await detail.insertOrUpdateProduct()
  expect(said()).toEqual([
    '请填写产品名称!', '请填写产品编码!', '请填写出厂单价!', '请填写销售单价!', '请填写销售单价!', '请填写销售单价!', '请填写销售单价!',
    '请填写销售单价!', '请填写销售单价!',
  ])
  expect(server.sentTo('upsert')).toEqual([])
})

test('a new product whose answer got lost is sent again as the same one, with its picture', async () => {
  const screen = await openCatalogue()
  const detail = openProduct(screen)
  Object.assign(detail.productItem, { ...MILK, id: undefined })
  emit('oneImagePickServiceBack', 'data:image/jpeg;base64,AA')
  await detail.insertOrUpdateProduct()
  expect([said(), screen.productNavigator.pages.length]).toEqual([['系统错误！'], 1])
  server.answers.upsert = ok(MILK)
  await detail.insertOrUpdateProduct()
  const [first, second, ...others] = server.sentTo('upsert')
  expect([first!.id, first!.prodImgUrl, others]).toEqual([second!.id, 'data:image/jpeg;base64,AA', []])
  expect([screen.productNavigator.pages, listed().length]).toEqual([[], 2])
})

test('a picture of a stored product is sent at once; refused, it goes with the next save', async () => {
  const screen = await openCatalogue()
  const detail = openProduct(screen, screen.prodPageInfo.list[0])
  server.answers.upsert = refused('太大')
  emit('oneImagePickServiceBack', 'data:image/jpeg;base64,AA')
  await settled()
  server.answers.upsert = ok({ prodImgUrl: 'http://a/1.jpg', prodSmallImgUrl: 'http://a/1s.jpg' })
  await detail.insertOrUpdateProduct()
  expect(server.sentTo('upsert').map(({ prodImgUrl }) => prodImgUrl)).toEqual(Array(2).fill('data:image/jpeg;base64,AA'))
  expect([said(), screen.prodPageInfo.list[0]!.prodImgUrl]).toEqual([['更新失败:太大', '保存成功!'], 'http://a/1.jpg'])
})

test('a deleted product leaves the list, and stays in the cart', async () => {
  const screen = await openCatalogue()
  const detail = openProduct(screen, screen.prodPageInfo.list[0])
  detail.addToShoppingCart()
  server.answers.deleteById = ok()
  await detail.deleteProduct()
  expect([screen.prodPageInfo.list.map(({ id }) => id), readCart().length, said()]).toEqual([['P1'], 1, ['添加成功', '已删除']])
})

test.each(['', '0'])('a product whose price was emptied (%j) is not put into the cart for nothing', async (promoPrice) => {
  const detail = openProduct(await openCatalogue(), { ...MILK, promoPrice })
  detail.addToShoppingCart()
  expect([said(), readCart()]).toEqual([['请填写促销单价!'], []])
})

test('the cart keeps one line for a product, at its first price, and never a picture itself', () => {
  const product = { ...MILK, prodImgUrl: 'data:image/jpeg;base64,AA' }
  addToCart(product)
  addToCart({ ...product, promoPrice: 9 })
  expect(readCart()).toEqual([{ ...MILK, prodImgUrl: '', qty: 2, proPrice: 2.5 }])
  expect([product, root.shopCartProductNum]).toEqual([{ ...MILK, prodImgUrl: 'data:image/jpeg;base64,AA' }, 1])
})

test('what a full phone could not keep is not called kept', async () => {
  const detail = openProduct(await openCatalogue(), MILK)
  const setItem = () => {
    throw new Error('QuotaExceededError')
  }
  vi.stubGlobal('localStorage', { setItem, getItem: () => null })
  detail.addToShoppingCart()
  detail.collectProduct()
  vi.unstubAllGlobals()
  expect([said(), detail.isCollect, readCart(), readFavourites()]).toEqual([Array(2).fill('手机存储空间不足，请清理后重试！'), false, [], []])
})

test.each([
  ['texts are numbers', { qty: '2', proPrice: '1.25' }, 2.5],
  ['prices are rounded before they are multiplied', { qty: 3, proPrice: 0.333 }, 0.99],
  ['an empty count is nothing', { qty: '', proPrice: 5 }, 0],
  ['nor is what is not selected', { qty: 2, proPrice: 5, selectFlag: false }, 0],
])('the total of the cart: %s', (_case, line, total) => {
  expect(totalOf([{ selectFlag: true, ...line } as ShopLine])).toBeCloseTo(total, 5)
})

test('counts of the cart go from 1 up', () => {
  expect([AT_LEAST_ONE.step('2', 1), AT_LEAST_ONE.step(1, -1), AT_LEAST_ONE.step('', 1), AT_LEAST_ONE.clean('0x10')]).toEqual([3, 1, 1, '10'])
})

test('selected lines are handed to the order once its page listens, and leave the cart once it is saved', async () => {
  vi.useFakeTimers()
  for (const id of ['A', 'B', 'C']) addToCart({ ...MILK, id })
  const screen = open<ShopCart>(cartController)
  screen.shopCartGenerateOrder()
  screen.shoppingCartItem[0]!.selectFlag = screen.shoppingCartItem[2]!.selectFlag = true
  expect([said(), screen.totalAmount]).toEqual([['请选择产品'], 5])
  screen.shopCartGenerateOrder()
  vi.advanceTimersByTime(1000)
  const heard: string[][] = []
  open(() => on('shopCartTurnNewOrder', (lines) => heard.push(lines.map(({ id }) => id))))
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  expect([heard, readCart().length]).toEqual([[['A', 'C']], 3])
  emit('shopCartGenerateOrdersSuccess', ['A', 'C'])
  // The order's page leads on at once.
  screen.close()
  expect(readCart().map(({ id }) => id)).toEqual(['B'])
})

test('the cart asks before it lets go of anything, and opens with nothing selected', async () => {
  setItem('PXA_SHOP_CART_LIST', JSON.stringify([{ ...MILK, qty: 1, proPrice: 1, selectFlag: true }]))
  const screen = open<ShopCart>(cartController)
  expect(readCart()).toMatchObject([{ selectFlag: false }])
  void screen.clearShopCarAll()
  expect(asked()).toEqual(['是否确认执行该操作?'])
  reply('放弃')
  await nextTick()
  expect(screen.shoppingCartItem).toHaveLength(1)
  void screen.delectProduct('M')
  reply('继续操作')
  await settled()
  expect([screen.shoppingCartItem, getItem('PXA_SHOP_CART_LIST')]).toEqual([[], '[]'])
})

const personal = (id: string, more = {}) => ({ id, prodId: id, prodName: id, selectStatus: 'Y', useStatus: 'Effective', pageSize: 2, ...more })

test('an empty list of personal products is filled once', async () => {
  Object.assign(server.answers, { queryAll: ok([]), insertProduct: ok() })
  open<PersonalProducts>(personalProductsController)
  await settled()
  await settled()
  expect([server.sent.map(([path]) => path), said()]).toEqual([['queryAll', 'insertProduct', 'queryAll'], ['同步成功']])
})

test('switches of personal products outlast the next page, and only what differs is saved', async () => {
  server.answers.queryAll = ({ currentCount }) => (
    currentCount ? ok([personal('丙')]) : ok([personal('乙', { selectStatus: 'N' }), personal('甲', { abbreviation: '甲' })])
  )
  const screen = open<PersonalProducts>(personalProductsController)
  await settled()
  const [first, second] = screen.prodPageInfo.list
  expect([first!.id, first!.useStatus, second!.useStatus]).toEqual(['甲', true, false])
  screen.setProduct(first!)
  screen.setProduct(second!)
  screen.setProduct(second!)
  screen.searchMore()
  await settled()
  expect(screen.prodPageInfo.list.map(({ useStatus }) => useStatus)).toEqual([false, false, true])
  await screen.save()
  server.answers.batchInsert = ok()
  await screen.save()
  const sent = [{ id: '甲', prodId: '甲', userId: 'U1', selectStatus: 'N' }]
  expect([server.sentTo('batchInsert'), screen.setProdList, said()]).toEqual([[sent, sent], [], ['操作异常', '更新成功']])
})

test.each([
  ['accepted', ok(), ['甲 Y', '乙 N']],
  ['refused', refused('忙'), ['乙 N']],
])('what is switched while a save is under way is not forgotten: %s', async (_case, answer, left) => {
  Object.assign(server.answers, { queryAll: ok([personal('甲'), personal('乙')]), batchInsert: answer })
  const screen = open<PersonalProducts>(personalProductsController)
  await settled()
  const [first, second] = screen.prodPageInfo.list
  screen.setProduct(first!)
  const saving = screen.save()
  screen.setProduct(first!)
  screen.setProduct(second!)
  await saving
  expect(screen.setProdList.map(({ id, selectStatus }) => `${id} ${selectStatus}`)).toEqual(left)
})

test('the gallery: a first tap chooses the filter, a second opens it; a choice taken back is sent as empty', async () => {
  const screen = open<Cases>(casesController)
  await settled()
  screen.togglePopover('space')
  expect(screen.isShowing).toBe(false)
  screen.togglePopover('space')
  screen.chooseItems('Pile')
  screen.togglePopover('color')
  expect([screen.isShowing, screen.currentFilterType]).toEqual([true, 'color'])
  screen.chooseItems('Red')
  screen.confirmQuery()
  emit('runsearch', { model: 'caseBaseList', searchText: '堆' })
  screen.chooseItems('Red')
  screen.confirmQuery()
  expect(listed().slice(1)).toMatchObject([
    { space: 'Pile', color: 'Red' }, { space: 'Pile', color: 'Red', searchText: '堆' }, { space: 'Pile', color: '', searchText: '堆' },
  ])
  expect([screen.isShowing, listed().at(-1)]).toEqual([false, expect.not.objectContaining({ style: expect.anything() as unknown })])
})

import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { addressOf } from '../../photos.ts'
import { hasModule } from '../../rights.ts'
import { newId, save } from '../../saving.ts'
import { page, shown } from '../../selection.ts'
import type { Row, Store } from '../../store.ts'

/** Whoever has the catalogue among his menu items keeps it. */
const keepsProducts = (_row: Row, { user }: Call) => hasModule(user, 'product')

const asset = (name: string, { request }: Call) => `http://${request.headers.host}/action/assets/${name}.jpg`

/** A product with the addresses of its pictures: the one that was taken of it, or that of its package. */
function pictured(row: Row, call: Call): Row {
  const drawn = row.drawing ? asset(`products/${String(row.drawing)}`, call) : ''
  const main = row.picture ? addressOf(row.picture, call) : drawn && `${drawn}?${row.id}`
  return { ...row, prodImgUrl: main, prodSmallImgUrl: main, attachmentList: [{ attachmentPath: asset(`products/${String(row.prodBigCategory)}`, call) }] }
}

/** A new picture is kept as a file; addresses that come back from the client say nothing new. */
function keepPicture(row: Row, { store }: Call, old?: Row): void {
  const data = /^data:image\/\w+;base64,(.+)$/s.exec(String(row.prodImgUrl))?.[1]
  row.picture = old?.picture ?? ''
  if (data) store.putFile(String((row.picture = `products/${newId()}.jpg`)), Buffer.from(data, 'base64'))
  for (const field of ['prodImgUrl', 'prodSmallImgUrl', 'attachmentList']) delete row[field]
}

/** What a form doesn't ask for and orders need: units and classes, as other products of its group have them. */
function completed(row: Row, store: Store): object {
  const like = store.find('product', ({ prodBigCategory }) => prodBigCategory === row.prodGroup) ?? refuse('产品组不存在')
  const taken = [
    'brand', 'logisBill', 'descLogisBill', 'typeBill', 'descTypeBill', 'aliveDays', 'unit', 'prodUnit', 'transfer', 'prodSubUnit', 'subTransfer',
    'minUnit', 'saleUnits', 'unitList', 'status', 'useStatus', 'isEffective',
  ]
  return { prodId: row.id, abbreviation: row.prodName, ...Object.fromEntries(taken.map((field) => [field, like[field]])) }
}

const PRICES = ['factoryPrice', 'price', 'promoPrice'] as const

const saveProduct = (sent: Row, call: Call): Row =>
  save(sent, {
    kind: 'product',
    scope: keepsProducts,
    check(row, { store }, old) {
      if (!row.prodName || !row.prodCode) refuse('产品名称和编码不能为空')
      if (store.find('product', ({ id, prodCode }) => prodCode === row.prodCode && id !== row.id)) refuse('产品编码已存在')
      for (const field of PRICES) if (!(Number(row[field]) > 0)) refuse('产品价格不正确')
      if (!old) Object.assign(row, completed(row, store))
      Object.assign(row, Object.fromEntries(PRICES.map((field) => [field, Number(row[field])])), { prodBigCategory: row.prodGroup })
      keepPicture(row, call, old)
    },
  }, call)

const ownRows = ({ store, user }: Call) => store.list('personalProduct').filter(({ userId }) => userId === user.id)

/** A user's row with what the product itself says. */
const personal = (row: Row, { store }: Call): Row => ({ ...store.get('product', row.prodId), ...row })

/** The gift pool of a phone without a network: what its user has chosen, and drinks as long as he has chosen nothing. */
function gifts(call: Call): Row[] {
  const rows = ownRows(call)
  if (rows.length) return rows.filter(({ selectStatus }) => selectStatus === 'Y').map((row) => personal(row, call))
  return call.store.list('product').filter(({ prodBigCategory }) => prodBigCategory === 'Drink').map((row) => ({ ...row, id: `GIFT-${row.id}` }))
}

/** The firm's products as the catalogue shows them, what users choose of them, and displays to show to customers. */
export const catalogue: Family = (api) => {
  api.list('/mobile/product/queryByExamplePage', {
    kind: 'product', search: ['prodName', 'prodCode', 'abbreviation'], sort: 'prodCode', pageSize: 40, map: pictured,
    filters: {
      prodlowPrice: (row, low) => Number(row.price) >= Number(low),
      prodhighPrice: (row, high) => Number(row.price) <= Number(high),
      prodSelectPms: (row, series) => series === '所有系列' || row.prodMatSeries === series,
    },
  })
  api.each('/mobile/product/upsert', (sent, call) => pictured(saveProduct(sent, call), call))
  api.remove('/mobile/product/deleteById', {
    kind: 'product', scope: keepsProducts,
    check: ({ id }, { store }) => void (store.find('priceItem', ({ prodId }) => prodId === id) && refuse('产品仍在价目表中')),
  })

  api.get('/mobile/personalProduct/queryAll', (call) => {
    // Phones that keep them for work without a network ask for all at once.
    if (call.params.currentCount === undefined) return gifts(call)
    return page(ownRows(call), { map: personal, pageSize: 50 }, call)
  })
  api.post('/mobile/personalProduct/insertProduct', ({ store, user }) =>
    store.transaction(() => {
      for (const { id: prodId, prodBigCategory } of store.list('product')) {
        const id = `GIFT-${user.id}-${prodId}`
        if (!store.get('personalProduct', id)) store.put('personalProduct', { id, prodId, userId: user.id, selectStatus: prodBigCategory === 'Drink' ? 'Y' : 'N' })
      }
    }),
  )
  api.together('/mobile/personalProduct/batchInsert', (rows, { store, user }) =>
    store.transaction(() => {
      for (const { id, selectStatus } of rows) {
        if (store.get('personalProduct', id)?.userId !== user.id) refuse('无权修改该记录')
        store.update('personalProduct', id, { selectStatus: selectStatus === 'Y' ? 'Y' : 'N' })
      }
    }),
  )

  api.get('/qz/product/queryDmsShowProdPage', (call) => {
    const { store, user } = call
    const sale = new Map(store.list('priceItem').filter(({ priceListId }) => priceListId === user.salePriceListId).map(({ prodId, price }) => [prodId, price]))
    const rows = store.list('priceItem').filter(({ priceListId }) => priceListId === user.priceListId)
    return page(rows, {
      map: ({ id, prodId, prodCode, prodName, minUnit, price }) => ({
        id, prodId, prodCode, prodName, minUnit, unit: store.get('product', prodId)?.unit, basePrice: price, salePrice: sale.get(prodId) ?? price,
      }),
    }, call)
  })

  const withPicture = (row: Row, call: Call) => ({ ...row, mainImgUrl: asset(`cases/${row.id}-1`, call) })
  api.list('/mobile/CaseBase/queryByExamplePage', { kind: 'caseBase', match: ['space', 'style', 'color'], search: ['caseName'], sort: 'id', map: withPicture })
  api.get('/mobile/CaseBase/queryById', (call) => {
    const row = call.store.get('caseBase', call.params.id) ?? refuse('案例不存在')
    const imgList = [1, 2].map((view) => ({ id: `${row.id}-${view}`, url: asset(`cases/${row.id}-${view}`, call) }))
    return { ...shown([row], { map: withPicture }, call)[0], imgList }
  })
}

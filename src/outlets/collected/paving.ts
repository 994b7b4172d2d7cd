import { digits, words } from '@/app/helpers'
import type { Row } from '@/forms/row'
import { isWhole } from '@/goods/counts'
import { unitText } from '@/goods/lines'
import { unitsOf, type Product } from '@/goods/products'
import { because } from '@/services/action'
import {
  begun, collector, collectTime, infoPath, isNumeric, productOf, sizeRow, type CollectInfo, type Place,
} from './info'
import type { ListedKind } from './kinds'

const whole = (value: unknown) => parseInt(String(value), 10)

/** All pieces in the smallest unit. Without the sizes of its units a record keeps the total that it came with. */
function inPieces({ bigTransferCount, counts, smallUnitName, smallTransferCount, length }: CollectInfo): Partial<CollectInfo> {
  if (!bigTransferCount) return {}
  const pieces = whole(bigTransferCount) * whole(counts) + (smallUnitName ? whole(smallTransferCount) * whole(length) : 0)
  return { totalSize: Number.isNaN(pieces) ? null : pieces }
}

/** How many lie there, each unit under its own name. */
const quantities = ({ bigUnitName, smallUnitName }: CollectInfo): Row<CollectInfo>[] => [
  { kind: 'text', name: 'counts', label: unitText(bigUnitName), inputmode: 'decimal', visible: Boolean(bigUnitName) },
  { kind: 'text', name: 'length', label: unitText(smallUnitName), inputmode: 'decimal', visible: Boolean(smallUnitName) },
]
const size = sizeRow('sizes', '长度(m)面积(m2):')
const layers: Row<CollectInfo> = { kind: 'text', name: 'pliesNum', label: '层数:', inputmode: 'numeric', clean: digits }

/** What a paving takes over from its product; one on a visit to a dealer leaves the sizes of the units out. */
function ofProduct(product: Product, place: Place): Partial<CollectInfo> {
  const { prodId, prodCode, prodName, abbreviation = '' } = product
  const isDealers = place === 'dealerVisit'
  const [big, small] = isDealers ? (product.saleUnits ?? []) : unitsOf(product)
  return {
    prodId, prodCode, prodName, bigUnitName: big?.unitName ?? '', smallUnitName: small?.unitName ?? '',
    ...(!isDealers && { abbreviation, bigTransferCount: big?.transferCount ?? '', smallTransferCount: small?.transferCount ?? '' }),
  }
}

const answers = { done: '提交成功', failed: '提交失败，系统错误，请联系管理员' }

/** How the firm's products are laid out: pieces, room and layers. */
export const paving: ListedKind = {
  list: { title: '品项铺货采集', type: 'ITEM', add: '添加品项铺货', isAlwaysOwn: true },

  add: (place) => ({
    title: '品项铺货采集',
    kind: 'paving',
    fresh: (at) => ({ ...begun(at, 'ITEM'), counts: 0, length: 0, sizes: 0, pliesNum: 0 }),
    rows: (screen) => [
      {
        kind: 'pick', name: 'prodName', label: '产品', placeholder: '请选择产品', required: true,
        as: ({ prodCode, prodName }) => prodName && words`${prodCode} ${prodName}`,
        pick: () => screen.goProductList(screen.formNavigator),
      },
      ...quantities(screen.record),
      size,
      layers,
    ],
    counts: ['counts', 'length', 'pliesNum'],
    derive: inPieces,
    take: (product) => ofProduct(product, place),
    checks: [{ field: 'prodName', text: '请添加产品' }],
    photos: { module: 'pavingPhotos', onlyfront: true },
    save: { path: `${infoPath(place)}/insert`, refused: () => '提交失败，请重新提交', ...answers },
  }),

  edit: (place) => ({
    title: place === 'visit' || place === 'dealerVisit' ? '品相铺货详情' : '品项铺货详情',
    kind: 'paving',
    rows: (screen) => [productOf(place), ...quantities(screen.record), size, layers, collector, collectTime],
    derive: inPieces,
    checks: [
      { field: 'length', wrong: ({ smallUnitName, length }) => Boolean(smallUnitName) && !isWhole(length), text: '长度输入错误' },
      { field: 'counts', wrong: (record) => !isWhole(record.counts), text: '数量输入错误' },
      { field: 'sizes', wrong: (record) => !isNumeric(record.sizes), text: '长度/面积输入错误' },
      { field: 'pliesNum', wrong: (record) => !isWhole(record.pliesNum), text: '层数输入错误' },
    ],
    photos: { module: 'pavingPhotos' },
    // From an outlet's own record a paving is only looked at.
    ...(place !== 'outlet' && {
      leave: '返回',
      save: { path: `${infoPath(place)}/update`, refused: because('提交失败：'), ...answers },
    }),
  }),
}

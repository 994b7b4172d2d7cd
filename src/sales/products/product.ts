import { readNumber } from '@/app/helpers'
import { xcny } from '@/filters'
import type { Check } from '@/forms/checks'
import { unitText } from '@/goods/lines'
import { unitsOf, type Product } from '@/goods/products'

/** A product of the catalogue. Prices are those of its smallest unit. */
export interface CatalogueProduct extends Partial<Product> {
  factoryPrice?: number | string
  price?: number | string
  promoPrice?: number | string
  prodGroup?: string
  prodMatSeries?: string
  batteryType?: string
  prodModelId?: string
  modelName?: string
  iseffective?: string
  /** An address, or a picture just taken as a data address. */
  prodImgUrl?: string
  prodSmallImgUrl?: string
  attachmentList?: { attachmentPath?: string }[]
}

export const newProduct = (): CatalogueProduct => ({ iseffective: 'Y' })

const isFree = (field: 'factoryPrice' | 'price' | 'promoPrice') => (product: CatalogueProduct) => !(readNumber(product[field]) > 0)

/** What costs nothing must not be ordered either. */
export const PRICED: Check<CatalogueProduct> = { field: 'promoPrice', wrong: isFree('promoPrice'), text: '请填写促销单价!' }

export const CHECKS: readonly Check<CatalogueProduct>[] = [
  { field: 'prodName', text: '请填写产品名称!' },
  { field: 'prodCode', text: '请填写产品编码!' },
  { field: 'factoryPrice', wrong: isFree('factoryPrice'), text: '请填写出厂单价!' },
  { field: 'price', wrong: isFree('price'), text: '请填写销售单价!' },
  PRICED,
  { field: 'prodGroup', text: '请选择产品组!' },
  { field: 'prodMatSeries', text: '请选择产品系列!' },
  { field: 'batteryType', text: '请选择产品类型!' },
]

/** A picture that can't be loaded leaves its place empty. */
export const dropPicture = ({ target }: Event): void => (target as HTMLImageElement).removeAttribute('src')

/** What one costs: "￥2.3/盒". */
export function pricePerUnit(product: CatalogueProduct, price = product.promoPrice): string {
  const [big, small = big] = unitsOf(product as Product)
  const unit = unitText(small?.unitName)
  return unit ? `${xcny(price)}/${unit}` : xcny(price)
}

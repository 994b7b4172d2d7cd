import type { Line } from '@/components/rowLines'
import { price, showsPrices } from '@/filters'
import { unitText } from '@/goods/lines'
import { discounted, displayNegativeNumber, pieces } from './amounts'
import type { PurchaseLine, PurchaseOrder, Settlement } from './records'

/** An ordered product. The wizard and a stored order name, and take, its last amount differently. */
export const orderedProduct = (order: PurchaseOrder, isStored = false) => (line: PurchaseLine): Line[] => {
  const { prodName, qty, prodUnit, minQty, minUnit, basePrice, discount, beforeAmount, afterAmount } = line
  const signed = (value: unknown, shown?: unknown) => displayNegativeNumber(order, value, shown ?? value)
  const unit = unitText(minUnit)
  const total = isStored ? `折后小计：${signed(afterAmount, price(afterAmount))}` : `折后总金额：${price(discounted(line))}`
  return [
    { text: prodName, name: true },
    { text: `已选 ${signed(qty)}${unitText(prodUnit)} ${signed(minQty)}${unit}`, end: [`共 ${signed(pieces(line))}${unit}`] },
    ...(showsPrices()
      ? [
          { text: `单价：${price(basePrice)}/${unit}`, end: [`折后价：${price(discount)}/${unit}`] },
          { text: `金额小计：${signed(beforeAmount, price(beforeAmount))}`, end: [{ text: total, tone: 'strong' as const }] },
        ]
      : []),
  ]
}

export const gift = ({ prodName, qty, prodUnit, minQty, minUnit }: PurchaseLine): Line[] => [
  { text: prodName, name: true },
  `共：${qty}${unitText(prodUnit)} ${minQty}${unitText(minUnit)}`,
]

/** Where an order's money comes from. The first step of the wizard writes some colons otherwise. */
export const settledPlan = (colon = '：') => ({ activityName, payMoney, overspendAmount, payAmount }: Settlement): Line[] => [
  { text: `计划名称：${activityName}`, name: true },
  ...(showsPrices()
    ? [{ text: `小结${colon}${price(payMoney)}`, end: [`已使用${colon}${price(overspendAmount)}`] }, { text: `剩余${colon}${price(payAmount)}`, tone: 'strong' as const }]
    : []),
]

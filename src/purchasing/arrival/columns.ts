import type { Column } from '@/components/columns'
import { showsPrices } from '@/filters'
import { money } from '@/goods/amounts'
import { unitText } from '@/goods/lines'
import type { ShippingLine } from './records'

/** What was sent and what it costs, as all lists of sent goods show it. */
export const QUANTITIES: Column<ShippingLine>[] = [
  { title: '应发数量', value: ({ shouldSendNum }) => shouldSendNum, number: true },
  { title: '实发数量', value: ({ sendNum }) => sendNum, number: true },
  { title: '单位', value: ({ minimumUnit }) => unitText(minimumUnit) },
  { title: '单价', value: ({ unitPrice }) => money(unitPrice), number: true, visible: showsPrices },
  { title: '应发金额', value: ({ shouldSendMoney }) => money(shouldSendMoney), number: true, visible: showsPrices },
  { title: '实发金额', value: ({ sendMoney }) => money(sendMoney), number: true, visible: showsPrices },
]

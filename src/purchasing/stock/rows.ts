import type { Line } from '@/components/rowLines'
import { unitText } from '@/goods/lines'
import { getlov } from '@/services/lov'
import type { Balance, SellVolume, Storage, Transaction } from './records'

export const inUnits = ({ bigNum = 0, bigUnit, smallNum = 0, smallUnit }: Partial<Balance>): string =>
  `${bigNum}${unitText(bigUnit)} ${smallNum}${unitText(smallUnit)}`

export const storageLines = (row: Storage): Line[] => [
  { text: row.warehouseName, name: true, tags: [row.carNumber] },
  { text: row.acctName, end: [`${row.prodCount ?? 0}个产品`] },
]
export const transactionLines = (row: Transaction): Line[] => [
  { text: row.prodName, name: true },
  { text: inUnits(row), tone: 'strong', tags: [getlov(row.storageType, 'QZ_WH_DEAL_TYPE')] },
  { text: row.storageCode, end: [row.created?.slice(0, 16) ?? ''] },
]
export const volumeLines = (row: SellVolume): Line[] => [
  { text: row.accntName, name: true },
  { text: row.prodName, end: [{ text: row.qty, tone: 'strong' }] },
  { text: row.tradeDate, tags: [row.type] },
]

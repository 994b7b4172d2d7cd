import type { SubRecord, SubRecords } from '@/records/subRecords'
import type { TenantDealer } from './dealer'

/** A name to which invoices are made out. */
interface BillTitle extends SubRecord {
  accntId?: string
  invoiceTitle?: string
}

export const billTitles = (dealer: TenantDealer): SubRecords<BillTitle> => ({
  add: '添加开票信息',
  item: 'html/dealer/bill.item',
  path: '/mobile/accntBillInfo',
  save: '提交保存',
  lines: (row) => [{ text: '发票抬头' }, { text: row.invoiceTitle, name: true }],
  fresh: () => ({ accntId: dealer.id }),
  opened: (row) => void (row.accntId = dealer.id),
  rows: [{ kind: 'text', name: 'invoiceTitle', label: '发票抬头', required: true }],
  checks: [{ field: 'invoiceTitle', text: '请输入发票抬头!' }],
})

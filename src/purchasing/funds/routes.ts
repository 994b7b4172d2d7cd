import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/fundManage/customer.reconciliation': undefined
    'html/fundManage/customer.reconciliation.item': undefined
    'html/fundManage/registration.receipts': undefined
    'html/fundManage/receipt.voucher': undefined
    'html/fundManage/receipt.voucher.look': undefined
  }
}

export const routes: Routes = {
  'html/fundManage/fund.manage': () => import('./receivables.vue'),
  'html/fundManage/customer.reconciliation': () => import('./statement.vue'),
  'html/fundManage/customer.reconciliation.item': () => import('./order.vue'),
  'html/fundManage/registration.receipts': () => import('./entry.vue'),
  'html/fundManage/receipt.voucher': () => import('./voucher.vue'),
  'html/fundManage/receipt.voucher.look': () => import('./preview.vue'),
}

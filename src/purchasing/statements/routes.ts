import { screen, type Routes } from '@/app/pages'
import type { CostStatement } from './cost'

declare module '@/app/pages' {
  interface Pages {
    'html/DMS/costReconciliation/cost.confirmation.item': undefined
    /** A copy to be rejected, or the statement itself to be looked at. */
    'html/DMS/costReconciliation/cost.confirmation.error': CostStatement
    /** The address of the page to sign on. */
    'html/DMS/costReconciliation/cost.sign': string
    'html/DMS/financeReconciliation/finance.item': undefined
    /** Opened from the detail, it may be there to be looked at. */
    'html/DMS/financeReconciliation/finance.error': { pageFrom: 'reason' } | undefined
    'html/DMS/financeReconciliation/finance.item.sign': string
  }
}

const sign = () => import('./sign.vue')

export const routes: Routes = {
  'html/DMS/costReconciliation/cost.confirmation': () => import('./cost.vue'),
  'html/DMS/costReconciliation/cost.confirmation.item': () => import('./costItem.vue'),
  'html/DMS/costReconciliation/cost.confirmation.error': () => import('./costError.vue'),
  'html/DMS/costReconciliation/cost.sign': screen(sign, { frame: 'cost-sign-iframe' }),
  'html/DMS/financeReconciliation/finance.main': () => import('./finance.vue'),
  'html/DMS/financeReconciliation/finance.item': () => import('./financeItem.vue'),
  'html/DMS/financeReconciliation/finance.error': () => import('./financeError.vue'),
  'html/DMS/financeReconciliation/finance.item.sign': screen(sign, { frame: 'sign' }),
}

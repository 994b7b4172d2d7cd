import { screen, type Routes } from '@/app/pages'
import type { AtAccount, OfRecord } from '@/records/collecting'
import type { LedgerName } from './ledgers'

declare module '@/app/pages' {
  interface Pages {
    'html/kaStore/add.product.list.psi': AtAccount
    'html/kaStore/add.product.list.psi.cx': AtAccount
    'html/kaStore/psi.report': OfRecord
    'html/kaStore/psi.cx.report': OfRecord
    'html/kaStore/psi.history': OfRecord
    'html/kaStore/psi.cx.history': OfRecord
    'html/visit/visit.detail.step.psi': AtAccount
  }
}

const addProducts = (ledger: LedgerName) => screen(() => import('./addProducts.vue'), { ledger })
const report = (ledger: LedgerName) => screen(() => import('./report.vue'), { ledger })
const history = (ledger: LedgerName) => screen(() => import('./history.vue'), { ledger })

export const routes: Routes = {
  'html/kaStore/add.product.list.psi': addProducts('products'),
  'html/kaStore/add.product.list.psi.cx': addProducts('promotions'),
  'html/kaStore/psi.report': report('products'),
  'html/kaStore/psi.cx.report': report('promotions'),
  'html/kaStore/psi.history': history('products'),
  'html/kaStore/psi.cx.history': history('promotions'),
  'html/visit/visit.detail.step.psi': () => import('./psiStep.vue'),
}

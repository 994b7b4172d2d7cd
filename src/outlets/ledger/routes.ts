/*
 * Maps the page paths of the ledgers to their components and declares which data each page is
 * opened with. The same component serves several paths and is told by name which ledger to work
 * on.
 */
import { screen, type Routes } from '@/app/pages'
import type { AtAccount, OfRecord } from '@/records/collecting'
import type { LedgerName } from './ledgers'

/**
 * Merges these paths into the Pages interface of the app, next to those declared elsewhere.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/kaStore/add.product.list.psi': AtAccount
    'html/kaStore/add.product.list.psi.cx': AtAccount
    'html/kaStore/psi.report': OfRecord
    'html/kaStore/psi.cx.report': OfRecord
    'html/kaStore/psi.history': OfRecord
    'html/kaStore/psi.cx.history': OfRecord
    'html/dot/add.product.list.psi': AtAccount
    'html/dot/psi.report': OfRecord
    'html/dot/psi.history': OfRecord
    'html/visit/visit.detail.step.psi': AtAccount
  }
}

/**
 * The import sits in a function, so the component is loaded when it is called for and not along
 * with the routes.
 */
const addProducts = (ledger: LedgerName) => screen(() => import('./addProducts.vue'), { ledger })
/**
 * The outlet ledger is left out of the type because its report counts in two units and has a
 * component of its own.
 */
const report = (ledger: 'products' | 'promotions') => screen(() => import('./report.vue'), { ledger })
const history = (ledger: LedgerName) => screen(() => import('./history.vue'), { ledger })

export const routes: Routes = {
  'html/kaStore/add.product.list.psi': addProducts('products'),
  'html/kaStore/add.product.list.psi.cx': addProducts('promotions'),
  'html/kaStore/psi.report': report('products'),
  'html/kaStore/psi.cx.report': report('promotions'),
  'html/kaStore/psi.history': history('products'),
  'html/kaStore/psi.cx.history': history('promotions'),
  'html/dot/add.product.list.psi': addProducts('outlet'),
  'html/dot/psi.report': () => import('./outletReport.vue'),
  'html/dot/psi.history': history('outlet'),
  'html/visit/visit.detail.step.psi': () => import('./psiStep.vue'),
}

import { screen, type Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/agreement/agrItem': undefined
    'html/agreement/prod.list': undefined
    'html/agreement/prod.item': undefined
    'html/agreement/demand.list': undefined
    'html/agreement/demand.item': undefined
    'html/wovant_agreement/agreement.item.main': undefined
  }
}

const load = async () => (await import('./contracts')).contracts
const loadAgreements = async () => (await import('./agreement')).agreements
const targets = () => import('./targets.vue')
const parts = () => import('./parts.vue')

export const routes: Routes = {
  'html/agreement/agreement': listOf(load),
  'html/agreement/agrItem': formOf(load, () => import('./form.vue')),
  'html/agreement/prod.list': screen(parts, { of: 'products' }),
  'html/agreement/prod.item': screen(parts, { of: 'products', item: true }),
  'html/agreement/demand.list': screen(parts, { of: 'demands' }),
  'html/agreement/demand.item': screen(parts, { of: 'demands', item: true }),

  'html/wovant_agreement/agreement.list': listOf(loadAgreements, () => import('./agreements.vue')),
  'html/wovant_agreement/agreement.item.main': formOf(loadAgreements, () => import('./agreement.vue')),
  'html/wovant_agreement/agreement.item': () => import('@/records/ModuleTab.vue'),
  'html/wovant_agreement/sale.target': screen(targets, { of: 'direct' }),
  'html/wovant_agreement/distribution.sale.target': screen(targets, { of: 'distribution' }),
  'html/wovant_agreement/other.sale.target': screen(targets, { of: 'others' }),
}

import { screen, type Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/agreement/agrItem': undefined
    'html/agreement/prod.list': undefined
    'html/agreement/prod.item': undefined
    'html/agreement/demand.list': undefined
    'html/agreement/demand.item': undefined
  }
}

const load = async () => (await import('./contracts')).contracts
const parts = () => import('./parts.vue')

export const routes: Routes = {
  'html/agreement/agreement': listOf(load),
  'html/agreement/agrItem': formOf(load, () => import('./form.vue')),
  'html/agreement/prod.list': screen(parts, { of: 'products' }),
  'html/agreement/prod.item': screen(parts, { of: 'products', item: true }),
  'html/agreement/demand.list': screen(parts, { of: 'demands' }),
  'html/agreement/demand.item': screen(parts, { of: 'demands', item: true }),
}

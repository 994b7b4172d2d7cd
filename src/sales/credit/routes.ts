import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/creditApply/credit.apply.item': undefined
    'html/creditApply/add.bondsman': undefined
  }
}

const load = async () => (await import('./application')).applications

export const routes: Routes = {
  'html/creditApply/creditApply': listOf(load, () => import('./list.vue')),
  'html/creditApply/credit.apply.item': formOf(load, () => import('./form.vue')),
  'html/creditApply/add.bondsman': () => import('./guarantor.vue'),
}

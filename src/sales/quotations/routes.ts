import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/quote/quoteItem': undefined
  }
}

const load = async () => (await import('./quotations')).quotations

export const routes: Routes = {
  'html/quote/quote': listOf(load),
  'html/quote/quoteItem': formOf(load, () => import('./form.vue')),
}

import type { Routes } from '@/app/pages'
import { formOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/common/card.result': undefined
    'html/banking_account/bankAccntItemMain': undefined
  }
}

export const routes: Routes = {
  'html/common/card.result': () => import('./card.vue'),
  'html/banking_account/bankAccntItemMain': formOf(async () => (await import('./bank')).bankCustomers),
}

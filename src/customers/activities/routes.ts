import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/activity/activity.item': undefined
  }
}

const load = async () => (await import('./activities')).activities

export const routes: Routes = {
  'html/activity/activity': listOf(load, () => import('./list.vue')),
  'html/activity/activity.item': formOf(load, () => import('./form.vue')),
}

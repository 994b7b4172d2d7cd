import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/opty/opty.item.main': undefined
  }
}

const standard = async () => (await import('./opportunities')).opportunities
const list = () => import('./list.vue')

export const routes: Routes = {
  'html/opty/opty': listOf(standard, list),
  'html/opty/opty.item.main': formOf(standard),
  'html/opty/opty.item': () => import('./form.vue'),
  'html/opty/opty.flow.up': () => import('@/records/FollowUpsTab.vue'),
  'html/opty/opty.prod.list': () => import('./products.vue'),
  'html/opty/attachment.list': () => import('./photos.vue'),
}

/*
 * Maps the page paths of order notices to their loaders; the dynamic imports put off loading the
 * module and its views until a loader is called.
 */
import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/orderNotice/orderNoticeItem': undefined
    'html/orderNotice/orderNoticeProdDepict': undefined
  }
}

const load = async () => (await import('./notices')).notices

export const routes: Routes = {
  'html/orderNotice/orderNotice': listOf(load),
  'html/orderNotice/orderNoticeItem': formOf(load, () => import('./form.vue')),
  'html/orderNotice/orderNoticeProdDepict': () => import('./product.vue'),
}

import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/vrl-account/accnt.item.main': undefined
    'html/vrl-account/addr.item': undefined
    'html/vrl-account/contact.item': undefined
    'html/accnt/accntRelationSchame': undefined
    'html/accnt/qixinbao/qixinbao': undefined
  }
}

const load = async () => (await import('./customers')).customers

export const routes: Routes = {
  'html/vrl-account/accnt': listOf(load),
  'html/vrl-account/accnt.item.main': formOf(load, () => import('./detail.vue')),
  'html/vrl-account/accnt.item': () => import('./form.vue'),
  'html/vrl-account/contact.list': () => import('./people.vue'),
  'html/vrl-account/contact.item': () => import('@/records/SubRecordPage.vue'),
  'html/vrl-account/addr.list': () => import('./addresses.vue'),
  'html/vrl-account/addr.item': () => import('./address.vue'),
  'html/vrl-account/accnt.flow.up': () => import('@/records/FollowUpsTab.vue'),
  'html/accnt/accntRelationSchame': () => import('./relations.vue'),
  'html/accnt/qixinbao/qixinbao': () => import('./lookup.vue'),
}

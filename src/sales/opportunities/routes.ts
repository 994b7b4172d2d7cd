import { screen, type Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/opty/opty.item.main': undefined
    'html/opty/crm.opty.item.main': undefined
    'html/opty/vorlani.opty.item.main': undefined
    'html/opty/activity.item': undefined
  }
}

const standard = async () => (await import('./opportunities')).opportunities
const managed = async () => (await import('./crm')).managedOpportunities
const partner = async () => (await import('./partner')).partnerOpportunities
const list = () => import('./list.vue')
const form = () => import('./form.vue')

export const routes: Routes = {
  'html/opty/opty': listOf(standard, list),
  'html/opty/opty.item.main': formOf(standard),
  'html/opty/opty.item': form,
  'html/opty/crm.opty': listOf(managed),
  'html/opty/crm.opty.item.main': formOf(managed),
  'html/opty/crm.opty.item': form,
  'html/opty/vorlani.opty': listOf(partner, list),
  'html/opty/vorlani.opty.item.main': formOf(partner),
  'html/opty/vorlani.opty.item': screen(form, { plain: true }),
  'html/opty/opty.flow.up': () => import('@/records/FollowUpsTab.vue'),
  'html/opty/activity.list': () => import('./activities.vue'),
  'html/opty/activity.item': () => import('./activity.vue'),
  'html/opty/opty.prod.list': () => import('./products.vue'),
  'html/opty/attachment.list': () => import('./photos.vue'),
}

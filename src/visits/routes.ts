import { screen, type Page, type Routes } from '@/app/pages'
import type { KindName } from './kinds'

const list = (kind: KindName): Page => screen(() => import('./list.vue'), { kind })
const header = (kind: KindName): Page => screen(() => import('./header.vue'), { kind })
// The screens that these open find the kind in the state of their opener.
const members = () => import('./members.vue')
const temp = () => import('./temp.vue')
const track = () => import('./track.vue')
const sign = () => import('./sign.vue')
const step = () => import('./step.vue')

export const routes: Routes = {
  'html/schedule/schedule': list('store'),
  'html/schedule/visit.record.list': members,
  'html/visit/visit.temp.new': temp,
  'html/visit/visit.map.road': track,
  'html/visit/visit.plan.detail': header('store'),
  'html/visit/visit.check.map': sign,
  'html/visit/visit.daily.step': step,

  'html/dealerVisit/dealer.visit.list': list('dealer'),
  'html/dealerVisit/dealer.visit.record.list': members,
  'html/dealerVisit/dealer.visit.temp.new': temp,
  'html/dealerVisit/dealer.visit.map.road': track,
  'html/dealerVisit/dealer.visit.plan.detail': header('dealer'),
  'html/dealerVisit/dealer.visit.check.map': sign,
  'html/dealerVisit/dealer.visit.daily.step': step,
}

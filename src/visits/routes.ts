/*
 * Maps the page paths of the visits, coachings, inventory and plans to the components that show
 * them, and declares what data each path takes. The kinds of visit have their own paths but share
 * components: lists and headers get their kind as a prop, while the screens opened from them take
 * it from the state they are opened in. Each component is behind a dynamic import, so it is loaded
 * when its loader is called and not with the table. A new path needs an entry in the table and, to
 * be pushed with checked data, one in `Pages`.
 */
import { screen, type Page, type Routes } from '@/app/pages'
import type { InventoryAt } from './inventory/inventory.controller'
import type { RoleName } from './coaching/roles'
import type { KindName, ListedName } from './kinds'
import type { Visit, VisitAssist } from './records'
import type { TempVisitAt } from './temp.controller'
import type { DayShown } from './track.controller'

declare module '@/app/pages' {
  // Merged into the app's own `Pages`. `undefined` marks a page that is opened without data and
  // works on its opener's state; a `Visit` or `VisitAssist` is the record that the page is about.
  interface Pages {
    'html/schedule/visit.record.list': undefined
    'html/visit/visit.temp.new': TempVisitAt | undefined
    'html/visit/visit.map.road': DayShown
    'html/visit/visit.plan.detail': Visit
    'html/visit/visit.check.map': undefined
    'html/visit/visit.daily.step': undefined
    'html/dealerVisit/dealer.visit.record.list': undefined
    'html/dealerVisit/dealer.visit.temp.new': TempVisitAt | undefined
    'html/dealerVisit/dealer.visit.map.road': DayShown
    'html/dealerVisit/dealer.visit.plan.detail': Visit
    'html/dealerVisit/dealer.visit.check.map': undefined
    'html/dealerVisit/dealer.visit.daily.step': undefined
    'html/guideVisit/guide.record.list': undefined
    'html/guideVisit/guide.temp.new': TempVisitAt | undefined
    'html/guideVisit/guide.map.road': DayShown
    'html/guideVisit/guide.plan.detail': Visit
    'html/guideVisit/guide.check.map': undefined
    'html/guideVisit/guide.daily.step': undefined
    'html/inspectionPlan/inspection.temp.new': TempVisitAt | undefined
    'html/inspectionPlan/inspection.map.road': DayShown
    'html/inspectionPlan/inspection.plan.step': Visit
    'html/inspectionPlan/inspection.plan.sign': undefined
    'html/inspectionPlan/inspection.plan.step.item': undefined
    'html/assistVisit/assist.visit.detail': undefined
    'html/assistVisit/assist.emp.pick': undefined
    'html/assistVisit/assist.visitrecord.list': VisitAssist
    'html/beAssist/be.assist.detail': undefined
    'html/beAssist/be.assist.visit': VisitAssist
    'html/partAssist/part.assist.detail': undefined
    'html/partAssist/part.assist.visit': VisitAssist
    /** Its opener is a `CoachingOpener`. */
    'html/assistVisit/assist.visit.step': Visit
    'html/assistVisit/assist.visit.sign': undefined
    'html/assistVisit/assist.visit.step.item': undefined
    'html/inventory/inventory.detail': InventoryAt
    'html/inventory/inventory.history': undefined
    'html/saleSee/newSaleSee': undefined
  }
}

/**
 * Takes only a `ListedName`. The kind `coaching` has a header but no list of this sort, for
 * coached visits are reached through their coaching.
 */
const list = (kind: ListedName): Page => screen(() => import('./list.vue'), { kind })
/**
 * Serves all five kinds. The prop is needed because the path alone doesn't reach the component,
 * and the same header stands behind each of them.
 */
const header = (kind: KindName): Page => screen(() => import('./header.vue'), { kind })
/**
 * One list for three roles: who coaches, who is coached and who takes part. The role is fixed by
 * the path, as the kind is for visits.
 */
const coachings = (role: RoleName): Page => screen(() => import('./coaching/list.vue'), { role })
// The screens that these open find the kind in the state of their opener.
const coaching = () => import('./coaching/detail.vue')
/**
 * Reached from all three roles, each by its own path and with the `VisitAssist` whose visits are
 * shown.
 */
const coachedVisits = () => import('./coaching/visits.vue')
/**
 * Behind the record lists of store, dealer and guide visits. Audits have no such path, in line
 * with their list, which doesn't count visits by group.
 */
const members = () => import('./members.vue')
/**
 * Its data is optional: it may name the scope of outlets to offer, or an outlet already chosen on
 * the map.
 */
const temp = () => import('./temp.vue')
const track = () => import('./track.vue')
/**
 * Shared by all five kinds, though their paths differ in name: `check.map` for store, dealer and
 * guide visits, `sign` for audits and coached visits.
 */
const sign = () => import('@/onsite/sign.vue')
/**
 * Likewise one component for `daily.step` and `step.item`. It takes no data, so it can't be opened
 * on its own, without a visit beneath it.
 */
const step = () => import('@/onsite/step.vue')

/**
 * The keys must match the strings given to `pushPage` letter for letter, including the irregular
 * ones such as `assist.visitrecord.list`.
 */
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

  'html/guideVisit/guide.plan.list': list('guide'),
  'html/guideVisit/guide.record.list': members,
  'html/guideVisit/guide.temp.new': temp,
  'html/guideVisit/guide.map.road': track,
  'html/guideVisit/guide.plan.detail': header('guide'),
  'html/guideVisit/guide.check.map': sign,
  'html/guideVisit/guide.daily.step': step,

  'html/inspectionPlan/inspection.plan.list': list('audit'),
  'html/inspectionPlan/inspection.temp.new': temp,
  'html/inspectionPlan/inspection.map.road': track,
  'html/inspectionPlan/inspection.plan.step': header('audit'),
  'html/inspectionPlan/inspection.plan.sign': sign,
  'html/inspectionPlan/inspection.plan.step.item': step,

  'html/assistVisit/assist.visit.list': coachings('coach'),
  'html/assistVisit/assist.visit.detail': coaching,
  'html/assistVisit/assist.emp.pick': () => import('./coaching/people.vue'),
  'html/assistVisit/assist.visitrecord.list': coachedVisits,
  'html/beAssist/be.assist.list': coachings('coached'),
  'html/beAssist/be.assist.detail': coaching,
  'html/beAssist/be.assist.visit': coachedVisits,
  'html/partAssist/part.assist.list': coachings('participant'),
  'html/partAssist/part.assist.detail': coaching,
  'html/partAssist/part.assist.visit': coachedVisits,
  'html/assistVisit/assist.visit.step': header('coaching'),
  'html/assistVisit/assist.visit.sign': sign,
  'html/assistVisit/assist.visit.step.item': step,

  'html/inventory/inventory.detail': () => import('./inventory/inventory.vue'),
  'html/inventory/inventory.history': () => import('./inventory/history.vue'),
  'html/saleSee/saleSee': () => import('./plans/plans.vue'),
  'html/saleSee/newSaleSee': () => import('./plans/plan.vue'),
}

/*
 * Ties the page paths of the settings area to the components that show them, and declares what
 * data a page is opened with. The declaration merges into the shared Pages interface, so its paths
 * join those that other modules add. A component is imported when its function is called, not when
 * this module loads.
 */
import type { Routes } from '@/app/pages'
import type { DataKind } from './offline/offlineData.controller'
import type { Question } from './help/questions'

/**
 * `undefined` stands for a page that is opened without data.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/system/login.way': undefined
    'html/system/position': undefined
    'html/system/password': undefined
    'html/system/feedback': { id: string }
    'html/system/feedback.detail': undefined
    'html/system/common.question': undefined
    'html/system/common.question.detail': Question
    'html/system/workspace': undefined
    'html/system/log': undefined
    'html/system/my.team.relation.schame': undefined
    'html/system/offLine.data.set': undefined
    'html/system/offLine.data.detail': DataKind
  }
}

/**
 * A path can have a route without a line in the interface above, as 'html/system/system' and
 * 'html/system/address.book' do.
 */
export const routes: Routes = {
  'html/system/system': () => import('./System.vue'),
  'html/system/login.way': () => import('./LoginWay.vue'),
  'html/system/position': () => import('./Position.vue'),
  'html/system/password': () => import('./Password.vue'),
  'html/system/feedback': () => import('./help/Feedback.vue'),
  'html/system/feedback.detail': () => import('./help/FeedbackList.vue'),
  'html/system/common.question': () => import('./help/Questions.vue'),
  'html/system/common.question.detail': () => import('./help/Answer.vue'),
  'html/system/workspace': () => import('./Workspace.vue'),
  'html/system/log': () => import('./Log.vue'),
  'html/system/address.book': () => import('./team/AddressBook.vue'),
  'html/system/my.team.relation.schame': () => import('./team/TeamChart.vue'),
  'html/system/offLine.data.set': () => import('./offline/OfflineData.vue'),
  'html/system/offLine.data.detail': () => import('./offline/OfflineRows.vue'),
}

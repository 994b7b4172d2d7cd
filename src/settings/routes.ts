import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/system/system': () => import('./System.vue'),
  'html/system/login.way': () => import('./LoginWay.vue'),
  'html/system/position': () => import('./Position.vue'),
  'html/system/password': () => import('./Password.vue'),
  'html/system/feedback': () => import('./Feedback.vue'),
  'html/system/feedback.detail': () => import('./FeedbackList.vue'),
  'html/system/common.question': () => import('./Questions.vue'),
  'html/system/common.question.detail': () => import('./Answer.vue'),
  'html/system/workspace': () => import('./Workspace.vue'),
  'html/system/log': () => import('./Log.vue'),
  'html/system/address.book': () => import('./AddressBook.vue'),
  'html/system/my.team.relation.schame': () => import('./TeamChart.vue'),
  'html/system/offLine.data.set': () => import('./OfflineData.vue'),
  'html/system/offLine.data.detail': () => import('./OfflineRows.vue'),
}

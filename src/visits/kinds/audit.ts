import { getNowDateShort } from '@/app/helpers'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import { getlov } from '@/services/lov'
import type { OpenVisit } from '../records'
import type { Gate } from '../rules'
import { always, SIGN_FIRST, type ListedKind } from './kind'
import { storeVisit } from './store'

/** Positions that lead a team at key accounts. */
const MANAGERS = ['YWZG', 'XSZG', 'DGZG', 'Postn_Sub_Manager']

const PLACED: Gate = ['placed', '请获取定位后再进行稽核']

const newDay = ({ todayVisitFlag }: OpenVisit): string => (todayVisitFlag ? '' : getNowDateShort())

async function moveToToday(visit: OpenVisit): Promise<boolean> {
  const schedule = newDay(visit)
  if (!schedule) return true
  const moved = await runAction({
    path: '/qz/visitRecords/updateVisitStatus',
    body: { id: visit.visitData.id, schedule },
    ...always('数据已保存，稽核日期更新失败，请重试'),
  })
  if (moved) visit.visitData.schedule = schedule
  return Boolean(moved)
}

/** Audits, which may be made on any day. */
export const auditVisit: ListedKind = {
  ...storeVisit,
  visitType: 'Inspection',
  title: '稽核',
  menu: 'inspectionPlan',
  list: {
    searchModel: 'inspectionPlanList',
    findsNearby: true,
    showsMemberTrack: false,
    titledTracks: false,
    tracks: { planned: 'notVisit', made: 'visited' },
    countsUp: true,
    marksDealers: true,
    ignoresLeave: true,
    leaveFailed: '查找当前时间是否请假出现系统错误:',
  },
  temp: {
    title: '添加临时稽核',
    text: '临时稽核',
    accounts: () =>
      root.user.appId === 'qz'
        ? [{ name: '经销商网点', type: 'Store', security: 'subOrg' }, { name: '经销商', type: 'Dealer', security: 'subOrg' }]
        : [{ name: 'KA网点', type: 'KAStore', security: MANAGERS.includes(String(root.user.postnType)) ? 'team' : 'subOrg' }],
    insert: always('新建临时稽核失败'),
    anew: true,
    created: 'createTempInspectionSuccess',
    searchModel: 'inspectionTempNewList',
    byArea: true,
    nearby: '地图模式',
  },
  pages: {
    header: 'html/inspectionPlan/inspection.plan.step',
    sign: 'html/inspectionPlan/inspection.plan.sign',
    step: 'html/inspectionPlan/inspection.plan.step.item',
    temp: 'html/inspectionPlan/inspection.temp.new',
    track: 'html/inspectionPlan/inspection.map.road',
  },

  newDay,
  signIn: [['setLoaded', '正在请求执行步骤，请稍后...'], PLACED],
  isFree: async () => true,
  signOut: [SIGN_FIRST, PLACED],
  openStep: [SIGN_FIRST],
  openContent: [SIGN_FIRST],

  sign: {
    ...storeVisit.sign,
    titles: { signIn: '签到', signOut: '稽核签退' },
    comments: { signIn: '稽核签到', signOut: '稽核签退' },
    attendance: always('签到失败'),
  },
  step: { noPhoto: 'N', stored: moveToToday },

  contents: [],
  costs: {
    mode: 'audit',
    begin: [],
    visitField: 'inspectId',
    type: () => (getlov(root.user.positionType, 'POSITION_APPROVE_TYPE') === '业务员' ? 'Daily' : 'Audit'),
    search: { refused: () => '查找相关的反馈内容失败', failed: '查找相关的反馈内容出现系统错误' },
  },
  takesOrders: false,
}

import { root } from '@/app/state'
import type { ServerAction } from '@/services/action'
import { noOtherVisit } from './busy'
import type { OpenVisit, RequirementSet, SignStatus } from './records'
import type { Gate } from './rules'

type Answers = Pick<ServerAction, 'refused' | 'failed'>
type ByStatus = Record<SignStatus, string>

/** One text for every way in which a request can go wrong. */
const always = (text: string): Answers => ({ refused: () => text, failed: text })

/**
 * What tells one kind of visit from another. The screens know the course of a visit: list, header, sign-in,
 * steps, sign-out. Conditions, texts, pages and requests that differ stand here.
 */
export interface VisitKind {
  /** Code of the visits in `QZ_VIS_TYPE`, and of the requirement sets that are looked up for them. */
  visitType: string
  setType: string
  /** Title of the visit's own screen. */
  title: string
  /** Description and tag of visits made on the spot. */
  tempText: string
  /** The menu item that a visit without requirement set leads back to. */
  menu: string

  list: {
    /** The name under which header views are chosen. */
    searchModel: string
    /** A temporary visit begins with the kind of account; otherwise with the list of outlets. */
    choosesAccountKind: boolean
    findsNearby: boolean
    showsMemberTrack: boolean
    /** Title of the track map while the map shows plans and what was visited; else the title is that of its button. */
    titledTracks: boolean
    /** Said, before the server's reason, when it can't be found out whether the user is on leave. */
    leaveFailed?: string
  }
  pages: Record<'header' | 'sign' | 'step' | 'temp' | 'members' | 'track' | 'products', string>

  signIn: readonly Gate[]
  /** Whether nothing else keeps the user from signing in; tells him what does. */
  isFree: (visit: OpenVisit) => Promise<boolean>
  signOut: readonly Gate[]
  /** The least length of the visit, in seconds. */
  minSeconds: (set: RequirementSet) => unknown
  openStep: readonly Gate[]
  openContent: readonly Gate[]
  /** A finished visit can be read and no longer edited. */
  isFinished: (visit: OpenVisit) => boolean

  sign: {
    titles: { signIn: string; signOut: string }
    comments: { signIn: string; signOut: string }
    attendance: Answers
    signIn: Answers & { done: string }
    firstSignOut: Answers & { done: ByStatus }
    repeatedSignOut: Answers & { done: ByStatus }
  }
  /** Whose data the steps hold, where it isn't the visitor's own: the id of the coaching. */
  assistId: (visit: OpenVisit) => string

  /** The screens on which outlet data are collected. */
  contents: readonly Content[]
  showsCosts: boolean
  takesOrders: boolean
}

export interface Content {
  text: string
  page: string
  inventoryType?: string
}

const SIGN_FIRST: Gate = ['signed', '请先签到再执行此操作!']

const CONTENTS: [text: string, page: string][] = [
  ['库存盘点', 'depot'],
  ['临期品批次采集', 'batch'],
  ['品项铺货采集', 'paving'],
  ['竞品信息采集', 'cg'],
  ['SOS信息采集', 'sos'],
]

const storeVisit: VisitKind = {
  visitType: 'Visit',
  setType: 'Visit',
  title: '门店拜访',
  tempText: '临时拜访',
  menu: 'schedule',
  list: { searchModel: 'scheduleList', choosesAccountKind: true, findsNearby: true, showsMemberTrack: true, titledTracks: true },
  pages: {
    header: 'html/visit/visit.plan.detail.html',
    sign: 'html/visit/visit.check.map.html',
    step: 'html/visit/visit.daily.step.html',
    temp: 'html/visit/visit.temp.new.html',
    members: 'html/schedule/visit.record.list.html',
    track: 'html/visit/visit.map.road.html',
    products: 'html/visit/add.product.list.html',
  },

  signIn: [
    ['today', '只能进行当天的拜访'],
    ['setLoaded', '正在请求执行步骤，请稍后...'],
    ['placed', '请获取定位后再进行拜访'],
  ],
  isFree: noOtherVisit((reason) => `查找当天是否存在拜访中的拜访出错:${reason}`),
  signOut: [SIGN_FIRST, ['today', '只能进行当天的拜访签退'], ['placed', '请获取网点定位后再进行拜访']],
  minSeconds: ({ limitTimeLength }) => limitTimeLength,
  openStep: [SIGN_FIRST, ['todayOrVisited', '只能进行当天拜访的日常拜访内容采集']],
  openContent: [SIGN_FIRST, ['todayOrVisited', '只能进行当天拜访内容采集']],
  isFinished: ({ visitData }) => visitData.status === 'visited',

  // The punctuation differs from text to text, as users know them.
  sign: {
    titles: { signIn: '签到', signOut: '拜访签退' },
    comments: { signIn: '拜访签到', signOut: '拜访签退' },
    attendance: always('签到失败，请联系管理员'),
    signIn: { done: '签到成功', ...always('签到失败,请联系管理员') },
    firstSignOut: {
      done: { Inrange: '已签退，拜访成功', Outrange: '范围外签退成功,失败拜访' },
      ...always('签退失败，请联系管理员'),
    },
    repeatedSignOut: {
      done: { Inrange: '已签退,拜访成功', Outrange: '范围外签退成功,拜访失败' },
      ...always('签退失败，请联系管理员'),
    },
  },
  assistId: () => '',

  contents: [
    ...CONTENTS.map(([text, page]) => ({ text, page: `html/visit/visit.detail.step.${page}.html` })),
    { text: '进销存管理', page: 'html/visit/visit.detail.step.psi.html', inventoryType: 'QZ Product Inventory' },
  ],
  showsCosts: true,
  takesOrders: true,
}

const dealerVisit: VisitKind = {
  ...storeVisit,
  title: '经销商拜访',
  list: {
    searchModel: 'dealerVisitList',
    choosesAccountKind: false,
    findsNearby: false,
    showsMemberTrack: false,
    titledTracks: false,
    leaveFailed: '查找当前时间是否请假出现系统错误:',
  },
  pages: {
    header: 'html/dealerVisit/dealer.visit.plan.detail.html',
    sign: 'html/dealerVisit/dealer.visit.check.map.html',
    step: 'html/dealerVisit/dealer.visit.daily.step.html',
    temp: 'html/dealerVisit/dealer.visit.temp.new.html',
    members: 'html/dealerVisit/dealer.visit.record.list.html',
    track: 'html/dealerVisit/dealer.visit.map.road.html',
    products: 'html/dealerVisit/dealer.add.product.list.html',
  },
  signIn: [
    ['today', '只能进行当天的拜访'],
    ['setLoaded', '正在请求执行步骤，请稍后...'],
    ['placed', '请获取网点定位后再进行拜访'],
  ],
  isFree: noOtherVisit(() => '查找当天是否存在拜访中的拜访出错'),
  minSeconds: ({ salesCenter }) =>
    salesCenter === 'FreshSalesCenter' ? root.user.visitFreshMinTime : root.user.visitNormalMinTime,
  contents: CONTENTS.map(([text, page]) => ({ text, page: `html/dealerVisit/dealer.detail.step.${page}.html` })),
  showsCosts: false,
  takesOrders: false,
}

/** By the name that a page's route gives. */
export const kinds = { store: storeVisit, dealer: dealerVisit } satisfies Record<string, VisitKind>
export type KindName = keyof typeof kinds

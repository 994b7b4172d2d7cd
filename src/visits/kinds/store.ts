/*
 * Defines the store visit, which is also the base that other kinds spread, and the dealer visit
 * built on it. What depends on the user or the loaded requirement set is a function, read when a
 * screen needs it, because `root.user` isn't settled when this module loads. A change to
 * `storeVisit` therefore reaches each kind that doesn't replace that entry.
 */
import { root } from '@/app/state'
import { getlov } from '@/services/lov'
import { noOtherVisit } from '../busy'
import { ENDS } from '../rules'
import { always, SIGN_FIRST, type AccountKind, type ListedKind } from './kind'

/**
 * Text and end of the page's name. `depot` becomes `html/visit/visit.detail.step.depot` for stores
 * and `html/dealerVisit/dealer.detail.step.depot` for dealers, so a new entry needs a page under
 * both.
 */
const CONTENTS = [
  ['库存盘点', 'depot'],
  ['临期品批次采集', 'batch'],
  ['品项铺货采集', 'paving'],
  ['竞品信息采集', 'cg'],
  ['SOS信息采集', 'sos'],
] as const

/**
 * The order counts: the list marks the first entry and uses it for the choice nearby.
 */
const ACCOUNTS: Record<'qz' | 'other', AccountKind[]> = {
  qz: [
    { name: '经销商网点', type: 'Store', security: 'my' },
    { name: '经销商', type: 'Dealer', security: 'org' },
  ],
  other: [{ name: 'KA网点', type: 'KAStore', security: 'my' }],
}

export const storeVisit: ListedKind = {
  visitType: 'Visit',
  title: '门店拜访',
  menu: 'schedule',
  list: {
    searchModel: 'scheduleList',
    findsNearby: true,
    showsMemberTrack: true,
    titledTracks: true,
    tracks: { planned: '', made: 'visitFailed' },
  },
  temp: {
    title: '添加临时拜访',
    text: '临时拜访',
    // An `appId` of `qz` gives two kinds to choose from, any other value the single one.
    accounts: () => ACCOUNTS[root.user.appId === 'qz' ? 'qz' : 'other'],
    insert: { refused: '新建临时拜访失败：', failed: '新建临时拜访失败，请检查网络后重试' },
    created: 'createTempVisitSuccess',
    searchModel: 'visitTempNewList',
    nearby: '附近网点',
  },
  pages: {
    header: 'html/visit/visit.plan.detail',
    sign: 'html/visit/visit.check.map',
    step: 'html/visit/visit.daily.step',
    temp: 'html/visit/visit.temp.new',
    members: 'html/schedule/visit.record.list',
    track: 'html/visit/visit.map.road',
    products: 'html/visit/add.product.list',
  },

  setQuery: ({ visitData }) => ({ queryVisitType: 'Visit', dotId: visitData.acctId }),
  status: ({ visitData }) => visitData.status,
  // Changes the header's own visit in place. Without a loaded set the id becomes empty, not
  // undefined.
  move: ({ visitData, visitStepList }, status) => void Object.assign(visitData, { status, setId: visitStepList?.id ?? '' }),

  signIn: [
    ['today', '只能进行当天的拜访'],
    ['setLoaded', '正在请求执行步骤，请稍后...'],
    ['placed', '请获取定位后再进行拜访'],
  ],
  isFree: noOtherVisit((reason) => `查找当天是否存在拜访中的拜访出错:${reason}`),
  signOut: [SIGN_FIRST, ['today', '只能进行当天的拜访签退'], ['placed', '请获取网点定位后再进行拜访']],
  // The limit comes with the requirement set here; dealers take theirs from the user.
  minSeconds: ({ limitTimeLength }) => limitTimeLength,
  openStep: [SIGN_FIRST, ['todayOrFinished', '只能进行当天拜访的日常拜访内容采集']],
  openContent: [SIGN_FIRST, ['todayOrFinished', '只能进行当天拜访内容采集']],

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
    row: ({ visitStepList }) => ({ setId: visitStepList?.id }),
    // The time of the sign, passed as third argument, isn't used by this kind.
    update: ({ visitData }, status) => ({ id: visitData.id, status: ENDS[status] }),
  },
  // Empty because the steps hold the visitor's own data; requests still carry the field.
  assistId: () => '',
  step: {},

  contents: [
    ...CONTENTS.map(([text, page]) => ({ text, page: `html/visit/visit.detail.step.${page}` as const })),
    { text: '进销存管理', page: 'html/visit/visit.detail.step.psi', inventoryType: 'QZ Product Inventory' },
  ],
  costs: {
    mode: 'visit',
    begin: [['unfinished', ''], ['today', '只能进行当天的费用反馈操作']],
    visitField: 'visitId',
    // Compares the displayed text of the position type, so renaming that list value would turn
    // audits into `Daily`.
    type: () => (getlov(root.user.positionType, 'POSITION_APPROVE_TYPE') === '稽核人员' ? 'Audit' : 'Daily'),
    search: { refused: '查找相关的反馈内容失败：', failed: '查找相关的反馈内容出现系统错误' },
  },
  takesOrders: true,
}

/**
 * Without account kinds the list opens the page for a new visit directly. Sign-in has no
 * `setLoaded` gate, and stock management is left out of `contents`.
 */
export const dealerVisit: ListedKind = {
  ...storeVisit,
  title: '经销商拜访',
  list: {
    ...storeVisit.list,
    searchModel: 'dealerVisitList',
    findsNearby: false,
    showsMemberTrack: false,
    titledTracks: false,
    leaveFailed: '查找当前时间是否请假出现系统错误:',
  },
  temp: { ...storeVisit.temp, accounts: undefined, nearby: undefined },
  pages: {
    header: 'html/dealerVisit/dealer.visit.plan.detail',
    sign: 'html/dealerVisit/dealer.visit.check.map',
    step: 'html/dealerVisit/dealer.visit.daily.step',
    temp: 'html/dealerVisit/dealer.visit.temp.new',
    members: 'html/dealerVisit/dealer.visit.record.list',
    track: 'html/dealerVisit/dealer.visit.map.road',
    products: 'html/dealerVisit/dealer.add.product.list',
  },
  signIn: [
    ['today', '只能进行当天的拜访'],
    ['placed', '请获取网点定位后再进行拜访'],
  ],
  isFree: noOtherVisit(() => '查找当天是否存在拜访中的拜访出错'),
  // Every sales centre but the fresh one, and also a set that names none, gets the normal minimum.
  minSeconds: ({ salesCenter }) =>
    salesCenter === 'FreshSalesCenter' ? root.user.visitFreshMinTime : root.user.visitNormalMinTime,
  contents: CONTENTS.map(([text, page]) => ({ text, page: `html/dealerVisit/dealer.detail.step.${page}` as const })),
  costs: undefined,
  takesOrders: false,
}

/*
 * Spreads `storeVisit` and replaces what differs, so whatever isn't named here, such as the sign
 * texts, `status` and `move`, follows every edit of the store kind. `list`, `temp` and `costs` are
 * spread again inside; otherwise naming one entry would drop the rest, for example the store's
 * `tracks`. The gates of sign-in stay the store's, so a visit must still be begun on its planned
 * day.
 */
import { noOtherVisit } from '../busy'
import { always, SIGN_FIRST, type ListedKind } from './kind'
import { storeVisit } from './store'

/** Visits of the key-account staff. */
export const guideVisit: ListedKind = {
  ...storeVisit,
  visitType: 'Guide',
  title: '拜访',
  menu: 'guideVisit',
  list: {
    ...storeVisit.list,
    searchModel: 'guidePlanList',
    findsNearby: false,
    showsMemberTrack: false,
    titledTracks: false,
    marksDealers: true,
    reloads: true,
  },
  temp: {
    ...storeVisit.temp,
    anew: true,
    nearby: undefined,
    // With a single kind, this is both the marked choice and the only one offered.
    accounts: () => [{ name: 'KA网点', type: 'KAStore', security: 'my' }],
    insert: always('新建临时拜访失败'),
  },
  pages: {
    header: 'html/guideVisit/guide.plan.detail',
    sign: 'html/guideVisit/guide.check.map',
    step: 'html/guideVisit/guide.daily.step',
    temp: 'html/guideVisit/guide.temp.new',
    members: 'html/guideVisit/guide.record.list',
    track: 'html/guideVisit/guide.map.road',
    products: 'html/visit/add.product.list',
  },

  setQuery: ({ visitData }) => ({ queryVisitType: 'Guide', dotId: visitData.acctId }),
  isFree: noOtherVisit(() => '查找当天是否存在拜访中的拜访出错'),
  // One that has begun can be ended, and its steps done, on any later day.
  signOut: [SIGN_FIRST, ['placed', '请获取网点定位后再进行拜访']],
  openStep: [SIGN_FIRST],
  openContent: [SIGN_FIRST],

  costs: {
    ...storeVisit.costs!,
    mode: 'map',
    search: { refused: () => '查找相关的反馈内容失败', failed: '查找相关的反馈内容出现系统错误' },
  },
  takesOrders: false,
}

/** Calm colours, one for each kind of work. */
const FIELD = '#3b7dd8'
const ORDER = '#d98545'
const MONEY = '#3f9a6b'
const CRM = '#7a6bc4'
const TEAM = '#3d8f9c'

/** All modules: name, page below `html/`, icon, colour. A code with a dot opens another page under the code before it. */
const MODULES: Record<string, readonly [name: string, page: string, icon: string, color: string]> = {
  schedule: ['拜访计划', 'schedule/schedule', 'calendar-check', FIELD],
  dot: ['网点', 'dot/dot', 'store', FIELD],
  'dot.near': ['网点', 'dot/dot.baidu', 'store', FIELD],
  'dot.dealer': ['网点', 'DMS/dot/dot', 'store', FIELD],
  kaStore: ['KA网点', 'kaStore/kaStore', 'shopping-bag', FIELD],
  baiduMaps: ['附近地图', 'map/baidu.maps', 'map', FIELD],
  dealerVisit: ['经销商拜访', 'dealerVisit/dealer.visit.list', 'route', FIELD],
  assistVisit: ['协访', 'assistVisit/assist.visit.list', 'users', FIELD],
  beAssist: ['被协访', 'beAssist/be.assist.list', 'user-plus', FIELD],
  partAssist: ['参与协访', 'partAssist/part.assist.list', 'contact', FIELD],
  guideVisit: ['导购拜访', 'guideVisit/guide.plan.list', 'flag', FIELD],
  inspectionPlan: ['稽核', 'inspectionPlan/inspection.plan.list', 'clipboard-check', FIELD],
  cost: ['费用核查', 'cost/cost.list', 'badge-percent', MONEY],

  product: ['产品', 'product/product', 'milk', ORDER],
  caseBase: ['案例', 'casebase/caseBase', 'shopping-bag', CRM],
  order: ['网点订单', 'order/order', 'clipboard-list', ORDER],
  directOrder: ['直营订单', 'directOrder/direct.order', 'clipboard-list', ORDER],
  quickRecord: ['快速录单', 'quickRecord/quick.record', 'list-checks', ORDER],
  directForecast: ['要货预测', 'directForecast/direct.forecast.list', 'trending-up', ORDER],
  carPin: ['车销', 'carPin/car.pin', 'truck', ORDER],
  'carPin.dealer': ['车销管理', 'DMS/carPinManage/car.pin', 'truck', ORDER],
  dmsOrder: ['销售订单', 'DMS/order/order', 'clipboard-list', ORDER],
  dmsOrderNew: ['新建销售订单', 'DMS/order/order.new', 'file-plus', ORDER],
  dmsPurchaseOrder: ['采购订单', 'DMS/purchaseOrder/purchase.order', 'shopping-cart', ORDER],
  requireGoodsPlan: ['要货计划', 'DMS/requireGoodsPlan/require.goods.plan', 'calendar-days', ORDER],
  arrival: ['收货确认', 'DMS/arrival/arrival.main', 'package-check', ORDER],
  stockSellStorage: ['库存与销量', 'stockSellStorage/seeInventoryList', 'warehouse', ORDER],

  costReconciliation: ['费用确认书', 'DMS/costReconciliation/cost.confirmation', 'file-check', MONEY],
  financeReconciliation: ['财务对账单', 'DMS/financeReconciliation/finance.main', 'receipt', MONEY],
  fundManage: ['应收款', 'fundManage/fund.manage', 'wallet', MONEY],
  creditApply: ['信用申请', 'creditApply/creditApply', 'credit-card', MONEY],

  dealer1: ['经销商', 'dealer1/dealer1', 'building', CRM],
  'dealer1.own': ['经销商资料', 'DMS/dealer1/dealer1', 'building', CRM],
  kaDealer: ['KA客户', 'kaDealer/kaDealer', 'building', CRM],
  dealer: ['经销商', 'dealer/dealer', 'building', CRM],
  store: ['门店', 'store/store', 'store', CRM],
  contact: ['联系人', 'contact/contactList', 'contact', CRM],
  clue: ['线索', 'clue/clue', 'target', CRM],
  activity: ['活动', 'activity/activity', 'flag', CRM],
  opty: ['商机', 'opty/opty', 'handshake', CRM],
  crmOpty: ['重点商机', 'opty/crm.opty', 'target', CRM],
  quote: ['报价', 'quote/quote', 'calculator', CRM],
  agreement: ['合同', 'agreement/agreement', 'file-text', CRM],
  dealerAgreement: ['经销商合同', 'wovant_agreement/agreement.list', 'file-text', CRM],
  orderNotice: ['下单通知书', 'orderNotice/orderNotice', 'file-plus', CRM],
  'vrl-account': ['客户', 'vrl-account/accnt', 'briefcase', CRM],
  'vrl-contact': ['联系人', 'vrl-contact/contactList', 'contact', CRM],
  'vrl-clue': ['线索', 'vrl-clue/clue', 'target', CRM],
  vorlani_opty: ['商机', 'opty/vorlani.opty', 'handshake', CRM],
  vorlani_workplan: ['工作计划', 'workplan/wkPlan', 'calendar-days', TEAM],

  approval: ['审批', 'approval/approval', 'file-check', TEAM],
  attendance: ['考勤', 'attendance/attendance', 'map-pin', TEAM],
  daily: ['日报', 'dailyReport/daily.report.list', 'file-text', TEAM],
  workplan: ['工作计划', 'workplan/workPlan', 'calendar-days', TEAM],
  forum: ['讨论', 'forum/forum', 'message-circle', TEAM],
  knowledge: ['知识库', 'knowledgebase/knowledgebase', 'book-open', TEAM],
  questionSurvey: ['问卷', 'questionSurvey/questionSurvey', 'help-circle', TEAM],
  service: ['服务请求', 'service/service', 'headset', TEAM],
  serviceReg: ['服务登记', 'serviceReg/serviceReg', 'wrench', TEAM],
  serviceProject: ['项目任务', 'serviceProject/service', 'list-checks', TEAM],
  fans: ['粉丝', 'fans/fans.list', 'user-plus', TEAM],
  addressBook: ['通讯录', 'system/address.book', 'users', TEAM],
  forms: ['报表', 'form/form.list', 'bar-chart', TEAM],
  report: ['销售报表', 'report/reportList', 'trending-up', TEAM],
  // Screens that the CRM web server describes; their code names the configuration.
  freezer: ['冰柜巡检', 'ext/ext.list', 'boxes', FIELD],
}

/** Screens that take the place of a module's own while the user works offline. */
const OFFLINE: Record<string, string> = {
  dot: 'dotOffLine/dot',
  kaStore: 'kaStoreOffLine/kaStore',
  order: 'orderOffline/order',
  directOrder: 'directOrderOffLine/direct.order',
  dealer1: 'dealer1OffLine/dealer1',
}

/**
 * Names of the shortcuts for new records, by the codes that `add` lists. These items get no page,
 * only a code and a name.
 */
const NEW_RECORDS: Record<string, string> = {
  crmCardScan: '扫描名片',
  crmNewOrder: '新建订单',
  crmNewContact: '新建联系人',
  crmNewClue: '新建线索',
  crmNewActivity: '新建活动',
  crmNewOpty: '新建商机',
  crmNewQuote: '新建报价',
  crmNewProd: '新建产品',
  crmNewService: '新建服务请求',
  crmNewWorkplan: '新建工作计划',
  'vrl-crmNewAccount': '新建客户',
  'vrl-crmNewContact': '新建联系人',
  'vrl-crmNewClue': '新建线索',
  vorlaniNewOpty: '新建商机',
  vorlaniNewWorkplan: '新建工作计划',
}

/** The firm's reports, by the ending of their page. */
const REPORTS: Record<string, string> = {
  form1: '网点类型分布', form2: '网点定位率/拜访覆盖率', form3: '网点地区分布', form4: '网点定位率', form5: '网点月拜访覆盖率', form6: '月拜访达成率',
  form7: '最近七天订单数量统计', form8: '网点TOP10订单', form9: '订单统计', form10: '活跃网点统计', form11: '稽核达成率',
  form12: '产品TOP10', form13: '组织TOP10', form14: '业务员TOP10', form15: '经销商TOP10', form16: '门店TOP10',
  form17: '网点销量统计', form18: '产品销量统计', form19: '最近七天订单统计', 'reach.rate': '拜访达成率', 'visit.cj.result': '拜访采集结果',
  'store.direct.count': '网点开单统计', 'product.order.count': '产品开单统计', prediction: '直营预报报表', 'order.amount.count': '开单金额统计',
}
/** Reports that show a part of the records, as the views of their item say. */
const VIEWED: Record<string, string> = { 'order.amount.count': 'formOrderAmountCount', 'visit.cj.result': 'formVisitCjResultCount' }

/** Chart cards of the home screen. One more holds a sample where figures should be: nobody has it. */
const CARDS: Record<string, string> = {
  reportOfOptyTop5: '我的商机Top 5', reportOfAccntType: '客户分类统计', reportOfBriefingForThisMonth2: '本月数据简报', reportOfOptySaleFunnel: '商机销售漏斗',
  reportOfSaleSituationLastWeek: '上周签约情况', reportOfSaleSituationThisWeek: '本周签约情况', SalesForecastForMe: '商机销售预测',
  SalesForecastForTeam: '团队商机销售预测',
}

/**
 * What one user group gets. The lists are strings of keys parted by blanks, and their order
 * becomes the order of the items. Each key must exist in its table, because the lookups do not
 * check: an unknown module stops `menuOf` with an error, while an unknown shortcut, report or card
 * would come out without a name.
 */
interface Menu {
  /**
   * Keys of `MODULES`, with the part after the dot where a group needs another page. Two keys with
   * the same code in one group would give two items with the same id, so a group lists either
   * `dot` or `dot.near`.
   */
  modules: string
  add?: string
  /**
   * Keys of `REPORTS`, which are the endings of the pages. The item may get a different code, see
   * `VIEWED`.
   */
  reports?: string
  cards?: string
  /** The modules that work without a network: phones keep only the accounts that their users look after themselves. */
  offline?: readonly string[]
  /**
   * The views of the group's modules, as a name and a security mode. The order counts: the first
   * one also sets the mode for the reports in `VIEWED` and is the one that `ONE_VIEW` keeps.
   * Groups without any get `MINE`.
   */
  views?: readonly (readonly [name: string, security: string])[]
  /** The module of the outlets in whose teams its users are, while others look after them. */
  worksAt?: string
}

/**
 * The keys are the values that `menu` takes for the people in people.ts. Codes in `offline` are
 * written without a dot part and need an entry in `OFFLINE`.
 */
const MENUS: Record<string, Menu> = {
  sales: {
    modules: `
      schedule dot product order directOrder carPin dealer1 dealerVisit beAssist partAssist cost freezer attendance daily workplan
      approval forum knowledge caseBase questionSurvey forms addressBook baiduMaps`,
    add: 'crmNewOrder crmNewWorkplan',
    reports: 'form4 form5 form6 form7 form8 form9 form10 form17',
    offline: ['dot', 'order', 'dealer1'],
  },
  // Shopping guides: they order for the outlets that they work in.
  guide: { modules: 'dot order approval attendance addressBook', add: 'crmNewOrder', worksAt: 'dot' },
  supervisor: {
    cards: 'reportOfSaleSituationThisWeek reportOfSaleSituationLastWeek reportOfAccntType reportOfBriefingForThisMonth2 SalesForecastForTeam',
    modules: `
      schedule assistVisit partAssist guideVisit inspectionPlan dot.near order dealer1 dealerVisit cost freezer approval attendance
      daily workplan quote creditApply forum knowledge questionSurvey forms report addressBook baiduMaps`,
    add: 'crmNewWorkplan',
    reports: 'form1 form2 form3 reach.rate form11 visit.cj.result form12 form13 form14 form15 form16 form18 form19',
    views: [['下属', 'subOrg'], ['我的', 'my']],
  },
  ka: {
    modules: `
      schedule kaStore directOrder quickRecord directForecast kaDealer guideVisit inspectionPlan partAssist cost approval attendance
      daily forum knowledge forms addressBook baiduMaps`,
    reports: 'store.direct.count product.order.count order.amount.count prediction visit.cj.result form4 form5 form6',
    offline: ['kaStore', 'directOrder'],
  },
  kaGuide: {
    modules: 'kaStore directOrder approval forms addressBook',
    reports: 'store.direct.count product.order.count',
    offline: ['kaStore', 'directOrder'],
  },
  dealer: {
    modules: `
      dot.dealer dmsOrder dmsOrderNew dmsPurchaseOrder requireGoodsPlan arrival carPin.dealer stockSellStorage costReconciliation
      financeReconciliation fundManage approval dealer1.own`,
  },
  partner: {
    cards: 'reportOfOptyTop5 reportOfOptySaleFunnel',
    modules: `
      vrl-account vrl-contact vrl-clue vorlani_opty quote agreement orderNotice product order caseBase activity dealer store
      dealerAgreement service serviceReg serviceProject vorlani_workplan approval forum knowledge report`,
    add: 'crmCardScan vrl-crmNewAccount vrl-crmNewContact vrl-crmNewClue vorlaniNewOpty vorlaniNewWorkplan crmNewQuote crmNewProd crmNewService',
  },
  crm: {
    cards: 'reportOfOptyTop5 reportOfOptySaleFunnel reportOfBriefingForThisMonth2 reportOfAccntType SalesForecastForMe',
    modules: 'vrl-account contact clue activity opty crmOpty quote agreement product order caseBase service serviceProject workplan approval forum fans report',
    add: 'crmCardScan vrl-crmNewAccount crmNewContact crmNewClue crmNewActivity crmNewOpty crmNewQuote crmNewProd crmNewService crmNewWorkplan',
  },
}

/**
 * The views of a group that names none of its own.
 */
const MINE = [['我的', 'my']] as const
/**
 * Looks the same to the user as `MINE`, since the name is equal, but asks for the records of the
 * team instead of his own.
 */
const TEAM_OUTLETS = [['我的', 'team']] as const
/** What supervisors do themselves comes up first in these modules; in others it is what their people do. */
const OWN_FIRST = ['assistVisit', 'inspectionPlan']
/** These belong to everybody alike. */
const SHARED = ['product', 'caseBase']
/**
 * Takes the place of the group's views for the codes in `SHARED`, whatever the group is.
 */
const EVERYBODY = [['全部', 'all']] as const
/** Views that a module offers after those of everybody. */
const FURTHER: Record<string, readonly { name: string; securityMode: string }[]> = { daily: [{ name: '工作圈', securityMode: 'all' }] }
/** Only what the first view shows: supervisors have no stores of their own for these. */
const ONE_VIEW = ['guideVisit']

/** The menu items of a user group as the login reply carries them. */
export function menuOf(group: string) {
  // A group that is not in the table gets an empty list instead of an error, because its empty
  // `modules` leave nothing to build and the other lists fall back to empty ones.
  const { modules, add, reports, cards, offline, worksAt, views = MINE } = MENUS[group] ?? { modules: '' }
  // Builds an item of whatever kind. The type is part of the id, so the same code can appear once
  // as `menu` and once as `menu2`. An empty page stays an empty path; otherwise `dot/dot` becomes
  // `html/dot/dot.html`. Fields in `rest` come last and would win over those before them.
  const item = (type: string, code: string, name: string, page: string, orderNum: number, rest = {}) => ({
    id: `${group}-${type}-${code}`, code, name, type, orderNum, display: 'Y', menuSource: 'QZ_APP', path: page && `html/${page}.html`, ...rest,
  })

  // The module lists run over several indented lines, so they are split at any run of white space;
  // the empty piece before the first key is filtered out. `flatMap` is needed because one key can
  // give two items.
  const menu = modules.split(/\s+/).filter(Boolean).flatMap((key, index) => {
    const [name, page, icon, iconColor] = MODULES[key]!
    // Only the part before the dot reaches the phone: `dot.near` opens its own page but is known
    // as `dot`. The tests below therefore work on the code and hold for all variants of a module.
    const code = key.split('.')[0]!
    // The first match wins: shared modules ignore the group, then comes the module of the outlets
    // where the group works, then the group's own views. For guides this gives `team` on `dot` but
    // `my` on `order`.
    const offered = SHARED.includes(code) ? EVERYBODY : code === worksAt ? TEAM_OUTLETS : views
    // Supervisors have the views `subOrg`, `my`. On `inspectionPlan` they see `my`, `subOrg`; on
    // `guideVisit` only `subOrg`; elsewhere both as they stand. The list is copied before it is
    // reversed, because `reverse` changes its array and `offered` is the same array for every
    // module and every call. An end of `undefined` makes `slice` keep everything.
    const shown = OWN_FIRST.includes(code) ? [...offered].reverse() : offered.slice(0, ONE_VIEW.includes(code) ? 1 : undefined)
    // View and module names are joined, so 我的 and 网点 give 我的网点, while the further views keep their
    // full name. Numbers are given after joining: `daily` has 1 and 2 for a supervisor's own two
    // views and 3 for the further one.
    const securityMenuList = [
      ...shown.map(([view, securityMode]) => ({ name: view + name, securityMode })), ...(FURTHER[code] ?? [])
    ].map((view, at) => ({ ...view, orderNum: at + 1 }))
    const rest = { icon, iconColor, securityMenuList }
    // The number is the place of the module in the group's list, counted from 1.
    const online = item('menu', code, name, page, index + 1, rest)
    // A module that works offline is sent twice, with the same number, icon and views; only the
    // type, the id and the page differ. For `dot` in the group `sales` the ids are
    // `sales-menu-dot` and `sales-menu2-dot`.
    return offline?.includes(code) ? [online, item('menu2', code, name, OFFLINE[code]!, index + 1, rest)] : [online]
  })
  // Splitting an empty string leaves one empty piece, so the filter is what keeps groups without
  // shortcuts from getting a nameless item. Numbers start again at 1 here, as they do for the
  // reports and the cards.
  const quick = (add ?? '').split(' ').filter(Boolean).map((code, index) => item('fun', code, NEW_RECORDS[code]!, '', index + 1))
  // One view for the reports that need it. Its name is fixed, but the mode follows the group's
  // first view: `subOrg` for supervisors, `my` for the group `ka`.
  const securityMenuList = [{ name: '我的数据', securityMode: views[0]![1], orderNum: 1 }]
  // A report in `VIEWED` goes under its special code and carries the view above: `visit.cj.result`
  // becomes `formVisitCjResultCount`, though its path still ends in `visit.cj.result.html`. The
  // others use the page ending as their code and have no `securityMenuList` at all.
  const forms = (reports ?? '').split(' ').filter(Boolean).map((page, index) =>
    item('report', VIEWED[page] ?? page, REPORTS[page]!, `form/${page}`, index + 1, { ...(VIEWED[page] && { securityMenuList }) }))
  const home = (cards ?? '').split(' ').filter(Boolean).map((code, index) => item('homeReport', code, CARDS[code]!, '', index + 1))
  // All kinds share one flat list. Numbers repeat between them, so items have to be told apart by
  // `type` before they are sorted.
  return [...menu, ...quick, ...forms, ...home]
}

import { agreed, showAlert } from '@/app/alert'
import { getNowDateShortNm } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { filteredList, type Filtered } from '@/records/filtered'
import { runAction } from '@/services/action'
import type { AddressQuery } from '../addresses'
import { says } from '../answers'
import { isPlanClosed } from './queries'
import type { Plan, StoredLine } from './records'

interface DayQuery extends AddressQuery {
  orderStartDay: string
  orderEndDay: string
}
export interface PlanQuery extends DayQuery {
  submitStartDate: string
  submitEndDate: string
  gpCode: string
  status: string
  gpType: string
}
export interface LineQuery extends PlanQuery {
  gpSource: string
  prodId: string
  prodCode: string
  prodName: string
}
export interface ReportQuery extends DayQuery {
  submitStatus: string
}

/** A line of any plan, with what that says. */
export interface LineOfPlan extends StoredLine {
  gpCode: string
  receiveAddrName: string
  status: string
  gpSource: string
  /** The day of the plan; the line has one of its own. */
  planDay: string
}
/** Whether a day has been planned for an address. */
export interface PlannedDay {
  orderDay: string
  receiveAddrName: string
  submitStatus: string
}

/** What the pages above read from the screen of plans. */
export interface PlanOpener {
  requireGoodsPlanNavigator: PageStack
  /** Loads the list on show again. */
  reload(): void
}

export interface Plans extends PlanOpener {
  /** Names of the three menus. */
  menus: string[]
  /** The one on show. */
  menu: number
  requireGoodsPlan: Filtered<Plan, PlanQuery>
  requireGoodsDeail: Filtered<LineOfPlan, LineQuery>
  requireGoodsStatement: Filtered<PlannedDay, ReportQuery>
  choose(menu: number): void
  add(): void
  open(plan: Plan): void
  modify(plan: Plan): Promise<void>
  remove(plan: Plan): Promise<void>
}

const NO_ADDRESS: AddressQuery = { receiveAddrId: '', receiveAddrName: '' }
const anyPlan = (from = '', to = ''): PlanQuery => ({
  orderStartDay: from, orderEndDay: to, submitStartDate: '', submitEndDate: '', gpCode: '', ...NO_ADDRESS, status: '', gpType: '',
})

/** A dealer's plans, their lines, and for which days there are plans: fresh goods or those that keep, by the user's centre. */
export function requireGoodsPlanController(screen: Plans): void {
  const stack = (screen.requireGoodsPlanNavigator = createStack())
  const goods = root.user.marketingCenter === 'FreshSalesCenter' ? '新鲜' : '常温'
  screen.menus = ['计划', '明细', '报表'].map((name) => `${goods}要货${name}`)
  screen.menu = 0

  screen.requireGoodsPlan = filteredList({
    path: '/dms/requireOrder/queryByExamplePage', defaults: () => anyPlan(getNowDateShortNm(-3), getNowDateShortNm(3)),
  })
  const lines = (screen.requireGoodsDeail = filteredList({
    path: '/dms/requireOrderItem/queryFreshReqDetail', waits: true, defaults: () => ({ ...anyPlan(), gpSource: '', prodId: '', prodCode: '', prodName: '' }),
  }))
  const { find } = lines
  lines.find = () => {
    find()
    // Asked again after a failure, the page is there already.
    if (!stack.pages.length) stack.pushPage('html/DMS/requireGoodsPlan/fresh.order.min.detail')
  }
  screen.requireGoodsStatement = filteredList({
    path: '/dms/requireOrder/freshReqReport', waits: true, resets: 'query',
    defaults: () => ({ orderStartDay: getNowDateShortNm(0), orderEndDay: getNowDateShortNm(0), ...NO_ADDRESS, submitStatus: '' }),
  })

  const lists = [screen.requireGoodsPlan, lines, screen.requireGoodsStatement]
  screen.choose = (menu) => {
    screen.menu = menu
    // Its filters begin anew, so that those of the others need not be touched.
    lists[menu]!.reset()
  }
  screen.reload = () => lists[screen.menu]!.find()

  screen.add = () => stack.pushPage('html/DMS/requireGoodsPlan/require.goods.plan.new', { status: 'new' })
  screen.open = (item) => stack.pushPage('html/DMS/requireGoodsPlan/fresh.purchase.plan.item', { item })
  screen.modify = async (item) => {
    const isClosed = await isPlanClosed(item)
    if (isClosed === undefined) return
    if (isClosed) return showAlert('提报截止时间已过!')
    if (item.status !== 'New') return showAlert('当前计划状态不能修改')
    stack.pushPage('html/DMS/requireGoodsPlan/require.goods.plan.new', { status: 'update', item })
  }
  screen.remove = async ({ id, status }) => {
    if (status !== 'New') return showAlert('当前计划状态不能删除')
    if (!(await agreed('你确定要删除吗？', '操作警告'))) return
    const reply = await runAction({ method: 'GET', path: '/dms/requireOrder/deleteById', body: { id }, done: '删除成功!', ...says('删除失败：', '系统错误：') })
    if (reply) screen.reload()
  }
}

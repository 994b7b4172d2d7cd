import { showAlert } from '@/app/alert'
import { deepCopy } from '@/app/helpers'
import type { PageData } from '@/app/state'
import { runQuery } from '@/services/query'
import { countsOf } from './lines'
import type { PlanOpener } from './list.controller'
import { isPlanClosed } from './queries'
import type { Plan, PlanLine, StoredLine } from './records'

export interface PlanDetail extends PageData<{ item: Plan }>, PlanOpener {
  /** Missing until they have been read. */
  planned: PlanLine[] | undefined
  /** Today's plans are closed. */
  isClosed: boolean
  canModify(): boolean
  modify(): void
  copy(): void
}

/** A plan to be read; it can be copied, and changed as long as the firm has not taken it. */
export function freshPurchasePlanItemController(screen: PlanDetail): void {
  const { pageData: { item }, requireGoodsPlanNavigator: stack } = screen
  /** The wizard works on a copy, which stays as it was last saved: this page shows the plan as it was opened. */
  const draft = deepCopy(item)
  Object.assign(screen, { planned: undefined, isClosed: false })

  async function readLines() {
    const reply = await runQuery<StoredLine[]>({
      path: '/dms/requireOrderItem/queryReqItems', name: 'linesOfPlan', body: { headId: item.id, attr2: 'Y', attr3: 'Y' }, refused: '请求失败', failed: '请求异常',
    })
    if (reply) screen.planned = reply.result.map((line) => ({ ...line, ...countsOf(line), orderDay: line.orderDay ?? '', minDate: '' }))
  }
  async function checkTime() {
    if (!(await isPlanClosed(item))) return
    screen.isClosed = true
    showAlert('提报截止时间已过!')
  }

  screen.canModify = () => !screen.isClosed && ['New', 'Returned'].includes(item.status ?? '')
  screen.modify = () => stack.pushPage('html/DMS/requireGoodsPlan/require.goods.plan.new', { status: 'update', item: draft })
  screen.copy = () => stack.pushPage('html/DMS/requireGoodsPlan/require.goods.plan.new', { status: 'copy', item: deepCopy(item), oldId: item.id! })
  void readLines()
  void checkTime()
}

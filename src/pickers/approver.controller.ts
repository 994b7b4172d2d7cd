import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { gotoMenu } from '@/navigation/menus'
import { runAction } from '@/services/action'
import { pageInfo, queryInto, type PageInfo } from '@/services/page'
import { PLEASE_CHOOSE } from './pick.controller'
import { takeLaunch } from './protocol'
import type { Listed } from './rows'

/** Somebody who may approve next. */
interface ApproverRow extends Listed {
  id: string
  name: string
  postnName?: string
}

declare module '@/app/state' {
  interface Shared {
    /** The reply to a submission that needs to know who approves next. */
    currentApprovalData: {
      type: string
      userId: string
      nodeId: string
      /** The module that it came from, where several submit such records. */
      menu?: string
    }
  }
}

/** The record that was submitted, where its submission goes, and the module that shows the outcome. */
const SUBMISSIONS = {
  order: { record: 'orderItem', path: '/mobile/order/orderCommitUpdate', menu: 'order' },
  agreement: { record: 'agrItem', path: '/mobile/agreement/agrCommit', menu: 'agreement' },
  opty: { record: 'optyItem', path: '/mobile/opty/optySubmitUpdate', menu: 'opty' },
  service: { record: 'serviceRegItem', path: '/mobile/serviceReg/serviceRegCommitUpdate', menu: 'serviceReg' },
} as const
type Submission = (typeof SUBMISSIONS)[keyof typeof SUBMISSIONS]

/** What the page reads from the screen that submitted its record. */
type Submitter = Partial<Record<Submission['record'], { userId?: string }>>

export interface ApproverPick extends Submitter {
  approverPageInfo: PageInfo<ApproverRow>
  pickMaping: string
  searchText: string
  rows(): ApproverRow[]
  reload(): void
  confirm(): Promise<void>
  back(): void
}

/** Chooses who approves, and submits the record again with him. */
export function aproUserPickController(screen: ApproverPick): void {
  const { type, userId, nodeId, menu } = root.currentApprovalData
  screen.back = takeLaunch().close
  screen.pickMaping = ''
  screen.searchText = ''
  screen.reload = () => {
    queryInto(screen, 'approverPageInfo', pageInfo('/mobile/approvalFlow/queryUserSelectPage', { userId, nodeId }))
  }
  screen.reload()

  screen.rows = () => {
    const text = screen.searchText.toUpperCase()
    const has = (value = '') => value.toUpperCase().includes(text)
    return screen.approverPageInfo.list.filter(({ name, enu }) => has(name) || has(enu))
  }

  screen.confirm = async () => {
    if (isEmpty(screen.pickMaping)) return showAlert(PLEASE_CHOOSE)
    const submission = (SUBMISSIONS as Record<string, Submission | undefined>)[type]
    const record = submission && screen[submission.record]
    if (!record) return
    record.userId = screen.pickMaping
    const reply = await runAction({
      path: submission.path,
      about: record,
      body: record,
      refused: '提交失败:',
      failed: '系统错误！',
    })
    if (!reply) return
    showModule(menu ?? submission.menu)
    showAlert('已提交')
  }
}

/** A user whose menu names the module otherwise returns to the one he came from. */
function showModule(code: string): void {
  const isKnown = root.WORKSPACE_MENU_ITEMS.some((item) => item.code === code)
  gotoMenu(isKnown ? code : (root.currentMenu?.code ?? code))
}

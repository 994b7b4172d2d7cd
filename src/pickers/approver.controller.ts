import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { root, type PageData } from '@/app/state'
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

/** A record whose submission needs to know who approves next. */
export interface ApproverQuestion {
  record: object
  /** As the reply names them: the kind of record, and the station that it has come to. */
  type: string
  userId: string
  nodeId: string
  /** The module that it came from, where several submit such records. */
  menu?: string
}

/** Where a submission goes, and the module that shows the outcome. */
const SUBMISSIONS: Record<string, { path: string; menu: string } | undefined> = {
  order: { path: '/mobile/order/orderCommitUpdate', menu: 'order' },
  agreement: { path: '/mobile/agreement/agrCommit', menu: 'agreement' },
  opty: { path: '/mobile/opty/optySubmitUpdate', menu: 'opty' },
  service: { path: '/mobile/serviceReg/serviceRegCommitUpdate', menu: 'serviceReg' },
}

export interface ApproverPick {
  approverPageInfo: PageInfo<ApproverRow>
  pickMaping: string
  searchText: string
  rows(): ApproverRow[]
  reload(): void
  confirm(): Promise<void>
  back(): void
}

/** Chooses who approves, and submits the record again with him. */
export function aproUserPickController(screen: ApproverPick & PageData<ApproverQuestion>): void {
  const { record, type, userId, nodeId, menu } = screen.pageData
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
    const submission = SUBMISSIONS[type]
    if (!submission) return
    Object.assign(record, { userId: screen.pickMaping })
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

import { showAlert } from '@/app/alert'
import type { PageFor } from '@/app/pages'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import { passes } from '@/forms/checks'
import type { AtAccount, CollectingOpener, OfRecord } from '@/records/collecting'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import type { DotList } from '../dot.controller'
import { followChanges, formChecks, type Outlet } from './account'
import type { ListName, ListTab } from './tabs'
import type { DetailVariant } from './variants'

/** A person who looks after the account. */
interface Member {
  postnName?: string
  postntype?: string
  empName?: string
  orgName?: string
}

export interface AccountDetail extends CollectingOpener, Pick<DotList, 'backToList'>, Record<ListName, PageInfo<object>> {
  /** The list's own record, as it was read whole when the row was tapped. */
  dotItem: Outlet
  variant: DetailVariant
  /** Decided when the account is opened. */
  ItemPageIsReadOnly: boolean
  PxaItemTabInfo: DetailTab[]
  /** `null` where they could not be had. */
  memberPageInfo: Member[] | null | undefined
  queryMembers(): Promise<void>

  queryTab(tab: ListTab): void
  searchMore(tab: ListTab): void
  goItemPage(page: PageFor<OfRecord>, record: object): void
  goNewItemPage(tab: ListTab): void
  saveNewDot(): Promise<void>
  noUseDot(): Promise<void>
}

const LOCKED = ['BA', 'N', 'ACTIVE', 'INACTIVE']

/** What some users can change only with an approval. */
const APPROVED = ['acctName', 'province', 'city', 'district', 'address'] as const
const approvedOf = (account: Outlet) => JSON.stringify(APPROVED.map((field) => account[field]))

/** An outlet or KA store: its form, and what was recorded at it. */
export function accountDetailController(screen: AccountDetail, variant: DetailVariant): void {
  const account = screen.dotItem
  const { server, tabs } = variant
  const stack = createStack()
  const { auditFlag, acctStatus = '' } = account

  Object.assign(screen, {
    variant,
    currentItemNavigator: stack,
    ItemPageIsReadOnly: variant.isForeign(screen.security) || auditFlag !== 'Y' || LOCKED.includes(acctStatus),
    PxaItemTabInfo: tabsOf(screen, variant),
    memberPageInfo: undefined,
    queryMembers: () => queryMembers(screen),
    ...Object.fromEntries(
      tabs.map(({ list, path, params, idName = 'acctId' }) => [list, pageInfo(path, { ...params, [idName]: account.id })]),
    ),

    queryTab({ list, isReversed }) {
      screen[list] = queryPageInfo(screen[list], (state) => isReversed && state.list.reverse())
    },
    searchMore: ({ list }) => void (screen[list] = queryNextPageInfo(screen[list])),
    goItemPage: (page, record) => stack.pushPage(page, { ...atAccount(), record }),
    goNewItemPage: ({ add, params }) => add && stack.pushPage(add.page, atAccount(params)),
    addBack(kind) {
      tabs.filter((tab) => tab.kind === kind).forEach(screen.queryTab)
      stack.popPage()
    },
    goProductList: (navigator) => navigator.pushPage('html/visit/add.product.list'),
    saveNewDot,
    noUseDot,
  } satisfies Partial<AccountDetail>)

  /** The account as the pages of its records know it. */
  const atAccount = (more = {}): AtAccount => ({ accntItem: { ...account, ...more, acctId: account.id } })

  const before = approvedOf(account)
  let needsApproval = false
  const rule = { type: root.user.positionType, postnType: 'Dot UpdateSubmit' }
  void runQuery<boolean>({ path: `${server}/validPostnType`, params: rule }).then((reply) => (needsApproval = reply?.result === true))
  followChanges(account)

  async function saveNewDot() {
    if (!passes(account, formChecks('Store'))) return
    const saved = await runAction({ path: `${server}/updateDot`, body: account, refused: '保存失败:', failed: '系统错误！' })
    if (!saved) return
    if (!needsApproval) showAlert('保存成功!')
    else showAlert(approvedOf(account) === before ? '保存成功' : '保存成功,其中网点名称或省市区详细地址的修改需要审批完成后生效')
    screen.backToList()
  }

  async function noUseDot() {
    const started = await runAction({
      method: 'GET',
      path: `${server}/createDotDisableApproval`,
      about: account,
      body: { subStrUrl: 'common/dotSubmit', recordId: account.id, postnId: root.user.postn_id },
      done: '禁用成功，请等待审批',
      refused: '禁用失败:',
      failed: '系统错误！',
    })
    if (started) account.acctStatus = 'INACTIVE'
  }
}

function tabsOf(screen: AccountDetail, { folder, form, hasMembers, tabs }: DetailVariant): DetailTab[] {
  const members = { name: '团队成员', iconValue: 'user', url: 'html/kaStore/members.list', initFunction: () => screen.queryMembers() }
  return [
    { name: '基本信息', iconValue: 'home', url: form },
    ...(hasMembers ? [members] : []),
    ...tabs.map((tab) => ({ name: tab.name, iconValue: tab.iconValue, url: `${folder}/${tab.page}`, initFunction: () => screen.queryTab(tab) })),
  ]
}

/** Asked behind the screen: where there is no answer, the members known before stay. */
async function queryMembers(screen: AccountDetail): Promise<void> {
  const reply = await runQuery<unknown, Envelope & { rows?: Member[] }>({
    path: '/qz/kaMembers/getAcctMembers',
    params: { acctId: screen.dotItem.id },
    mask: false,
  })
  if (reply) screen.memberPageInfo = reply.rows ?? []
  else screen.memberPageInfo ??= null
}

import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { because, runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryNextPageInfo, queryInto, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'

/** Somebody who follows the firm's account on the messenger. */
export interface Follower {
  id: string
  wxOpenId: string
  accountName?: string
  wxHeadImgUrl?: string
  lastActiveDate?: string
  mobilePhone1?: string
  wxAddr?: string
}

/** What is written to a follower. */
interface CustomMessage {
  openId: string
  msg: string
  crmUserId?: string
}

/** The pages over the list read whom the user writes to. */
interface ChatOpener {
  msgItem: CustomMessage
  /** His name. */
  msgAccntname: string
}

export interface Fans extends BasicScreen, ChatOpener {
  fansPageInfo: PageInfo<Follower>
  fansNavigator: PageStack
  /** The marked tab. */
  category: number
  initfans(category: string): void
  reload(): void
  searchMore(): void
  showCustomMsg(follower: Follower): void
}

export const SEARCH_MODEL = 'fansList'

/** The tabs: text, a second name, and what is sent for them. */
const CATEGORIES = [
  ['全部粉丝', 'allfans', 'all'],
  ['活跃粉丝', 'activefans', 'active'],
  ['最新关注粉丝', 'newfollowfans', 'newFollow'],
] as const
export const TABS = CATEGORIES.map(([text]) => text)

export function fansController(screen: Fans): void {
  BasicController(screen)
  screen.fansNavigator = createStack()
  const load = (params: object) => {
    queryInto(screen, 'fansPageInfo', pageInfo<Follower>('/mobile/Fans/queryByWeixin', { ...params }))
  }
  screen.initfans = (fansCategory) => {
    screen.category = CATEGORIES.findIndex(([text, name]) => [text, name].some((known) => known === fansCategory))
    load({ searchText: '', fansCategory, fansType: CATEGORIES[screen.category]?.[2] ?? '' })
  }
  screen.reload = () => void (screen.fansPageInfo = queryPageInfo(screen.fansPageInfo))
  screen.searchMore = () => void (screen.fansPageInfo = queryNextPageInfo(screen.fansPageInfo))
  // A search looks among all followers, whatever tab is marked.
  on('runsearch', ({ model, searchText }) => model === SEARCH_MODEL && load({ searchText }))
  onViewChosen(screen, () => SEARCH_MODEL, () => screen.initfans(TABS[screen.category]!))
  screen.showCustomMsg = ({ accountName = '', wxOpenId: openId }) => {
    Object.assign(screen, { msgAccntname: accountName, msgItem: { openId, msg: '' } })
    screen.fansNavigator.pushPage('html/fans/send.message')
  }
  screen.initfans(TABS[0]!)
}

/** How many follow, or did. */
interface FansCount {
  allNum: number
  subNum: number
  todayNum: number
  activeNum: number
}

export interface FansCounts {
  fansCountObj: FansCount | undefined
  hasFailed: boolean
  load(): Promise<void>
}

export function fanscountController(screen: FansCounts): void {
  screen.fansCountObj = undefined
  screen.load = async () => {
    screen.hasFailed = false
    const reply = await runQuery<FansCount>({ path: '/mobile/Fans/subNum', refused: '粉丝数汇总失败:', failed: '系统错误！' })
    screen.fansCountObj = reply?.result
    screen.hasFailed = !reply
  }
  void screen.load()
}

/** A message of either side. */
interface ChatMessage {
  id: string
  msg?: string
  /** Who of the firm wrote it; the follower's own have none. */
  crmUserId?: string
  wxHeadImgUrl?: string
  userIcon?: string
}

export interface Chat extends ChatOpener {
  messagePageInfo: PageInfo<ChatMessage>
  /** Stays on show while the messages are asked for anew. The newest come first. */
  history: ChatMessage[]
  /** Brings the newest into view. */
  toNewest(): void
  reload(): void
  older(): void
  sendmessage(): Promise<void>
}

export function sendmsgController(screen: Chat): void {
  const { msgItem } = screen
  /** What got no answer: the same words, sent again, are still one message. */
  let unsure: (CustomMessage & { id: string }) | undefined
  screen.history = []
  screen.reload = () => {
    const messages = pageInfo<ChatMessage>('/mobile/Fans/queryCustomMsg', { openId: msgItem.openId })
    queryInto(screen, 'messagePageInfo', messages, ({ list }) => {
      screen.history = list
      screen.toNewest()
    })
  }
  screen.older = () => {
    screen.messagePageInfo = queryNextPageInfo(screen.messagePageInfo, ({ list }) => void (screen.history = list))
  }
  screen.sendmessage = async () => {
    const { msg } = msgItem
    if (!msg.trim()) return
    msgItem.crmUserId = root.user.id
    if (unsure?.msg !== msg) unsure = { ...msgItem, id: getId() }
    const sent = await runAction({
      path: '/mobile/Fans/sendCustomMsg',
      body: unsure,
      refused: because('发送消息失败:'),
      failed: '系统错误！',
    })
    if (!sent) return
    unsure = undefined
    // He may have typed on meanwhile.
    if (msgItem.msg === msg) msgItem.msg = ''
    screen.reload()
  }
  screen.reload()
}

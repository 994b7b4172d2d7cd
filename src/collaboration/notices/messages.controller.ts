import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { runAction, type ServerAction } from '@/services/action'
import { geUnReadCount } from '@/services/notice'
import { pageInfo, type PageInfo } from '@/services/page'

export interface Message {
  id: string
  pushNote: string
  created: string
  isRead?: 'Y' | 'N'
}

export interface Messages extends ListScreen {
  messagePageInfo: PageInfo<Message>
  messageItem: Message
  messageNavigator: PageStack
  showItem(message: Message): void
  readAll(): void
}

const FAILED = '请求失败，请稍后重试!'

/** What others have told the user, and whether he has read it. */
export function messageController(screen: Messages): void {
  const stack = createStack()
  async function mark(messages: Message[], request: ServerAction) {
    if (!(await runAction({ ...request, refused: () => FAILED, failed: FAILED }))) return
    for (const message of messages) message.isRead = 'Y'
    void geUnReadCount()
  }
  Object.assign(screen, {
    messageNavigator: stack,
    messagePageInfo: pageInfo<Message>('/mobile/notice/queryMessageList'),
    showItem(message) {
      const { id, isRead } = message
      if (isRead === 'N') void mark([message], { path: '/mobile/notice/setMessageReadedUpdate', about: id, body: { idList: [id] } })
      screen.gotoItemPage(stack, message)
    },
    readAll: () => void mark(screen.messagePageInfo.list, { method: 'GET', path: '/mobile/notice/setAllMessageReadedUpdate', about: screen.messagePageInfo.list }),
  } satisfies Partial<Messages>)
  BasicListController(screen, {
    currentDataVar: 'messagePageInfo', currentItemDataVar: 'messageItem', currentsearchModel: '', title: '消息列表', ItemPagePath: 'html/message/message.item',
  })
  screen.initData()
}

import { h, onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import { root, stillOpen } from '@/app/state'
import { createPopover, type PopoverHandle } from '@/platform/dialogs'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import CommentField from './CommentField.vue'
import type { DailyReports } from './reports.controller'

/** What somebody says to a report, or to the author of another comment. */
export interface Comment {
  id: string
  noteId: string
  replyType: 'comment' | 'reply'
  reply: string
  beReplyId?: string
  beReplyName?: string
  userName?: string
  /** Its author. */
  replyId?: string
}

export interface DailyItem extends Pick<DailyReports, 'dailyItem' | 'openedBy'> {
  comments: PageInfo<Comment>
  /** What is being written. */
  draft: Comment
  dailyItemPopover: PopoverHandle
  /** Opens or closes the input; with somebody's id and name for an answer to him. */
  togglePopover(anchor?: Event, userId?: string, userName?: string): void
  insertDaily(): Promise<void>
  reload(): void
  searchMore(): void
}

const askFor = ({ replyType }: Comment) => `请输入${replyType === 'reply' ? '回复' : '评论'}内容`

export function dailyItemController(screen: DailyItem, toTop: () => void): void {
  const { dailyItem: report } = screen
  const isOpen = stillOpen()
  const popover = createPopover(
    () =>
      h(CommentField, {
        placeholder: askFor(screen.draft), modelValue: screen.draft.reply, 'onUpdate:modelValue': (text) => (screen.draft.reply = text),
        onSend: () => screen.insertDaily(),
      }),
    true,
  )
  onScopeDispose(popover.hide)
  Object.assign(screen, {
    comments: pageInfo<Comment>('/qz/dailyReply/queryByExamplePage', { noteId: report.id }),
    dailyItemPopover: popover,
    togglePopover(anchor, userId, userName) {
      const isReply = Boolean(userId && userName)
      if (isReply && userId === root.user.id) return
      const about = isReply ? { replyType: 'reply', beReplyId: userId! } as const : { replyType: 'comment' } as const
      screen.draft = { id: getId(), noteId: report.id, reply: '', ...about }
      popover.toggle(anchor)
      if (popover.visible) toTop()
    },
    async insertDaily() {
      const { draft } = screen
      if (isEmpty(draft.reply)) return showAlert(askFor(draft))
      // A failure leaves the text where it is, to be sent again under the same id.
      const failed = () => {
        // It may be there: whoever sees it doesn't write it again.
        emit('outdated')
        return '评论失败'
      }
      const reply = await runAction({ path: '/qz/dailyReply/insert', body: draft, refused: (reason) => reason || undefined, failed })
      if (!reply) return
      report.replayNum = (report.replayNum ?? 0) + 1
      if (!isOpen()) return
      popover.hide()
      screen.reload()
      toTop()
    },
    reload: () => void (screen.comments = queryPageInfo(screen.comments)),
    searchMore: () => void (screen.comments = queryNextPageInfo(screen.comments)),
  } satisfies Partial<DailyItem>)
  screen.reload()
  if (screen.openedBy === 'bounce') screen.togglePopover()
}

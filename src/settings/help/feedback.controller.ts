/*
 * Serves two screens about feedback: a form that sends a suggestion and a list of what was sent,
 * where rows can be deleted. The form opens the list as a page on its own stack. The list's
 * controller queries its first page as its last step and adds pages on demand. Sending and
 * deleting go through runAction, and what follows them happens only on a truthy reply.
 */
import { confirm, showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryInto, spliceOne, type PageInfo } from '@/services/page'

export interface Feedback extends PageData<{ id: string }> {
  feedbackNavigator: PageStack
  feedbackInfo: { id: string; context: string }
  saveSuggest(): Promise<void>
  getDetail(): void
}

export function feedbackController(screen: Feedback, back: () => void): void {
  screen.feedbackNavigator = createStack()
  screen.feedbackInfo = { id: screen.pageData.id, context: '' }
  screen.getDetail = () => screen.feedbackNavigator.pushPage('html/system/feedback.detail')
  screen.saveSuggest = async () => {
    const { id, context } = screen.feedbackInfo
    if (isEmpty(context)) return showAlert('请填写反馈内容！')
    const sent = await runAction({
      path: '/mobile/system/insert',
      body: { id, suggest: context },
      done: '非常感谢您的反馈，您的建议是我们最大的财富!',
      refused: '提交失败:',
      failed: '系统错误!',
    })
    if (sent) back()
  }
}

interface SentFeedback {
  id: string
  suggest: string
  created?: string
}

interface FeedbackList {
  feedbackPageInfo: PageInfo<SentFeedback>
  reload(): void
  searchMore(): void
  deleteRecord(id: string): void
}

export function feedbackDetailController(screen: FeedbackList): void {
  screen.reload = () => {
    queryInto(screen, 'feedbackPageInfo', pageInfo('/mobile/system/queryByExamplePage', { searchText: '' }))
  }
  screen.searchMore = () => {
    screen.feedbackPageInfo = queryNextPageInfo(screen.feedbackPageInfo)
  }
  screen.deleteRecord = (id) =>
    confirm(async () => {
      // Without `as const` the method would widen to string once it stands in a variable, and no
      // longer be the literal 'GET'.
      const deletion = { path: '/mobile/system/deleteById', method: 'GET', body: { id } } as const
      // The row leaves the list only after a truthy reply, so a refused deletion keeps it in view.
      if (await runAction({ ...deletion, refused: '删除失败：', failed: '系统错误!' })) spliceOne(screen.feedbackPageInfo, id)
    })
  screen.reload()
}

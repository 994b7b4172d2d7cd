import { showAlert } from '@/app/alert'
import { root } from '@/app/state'
import type { Deed } from '@/components/ChoiceButton.vue'
import { chooseMentioned } from '@/pickers/mentions'
import { DISCUSSED, isDiscussed } from '@/records/discussions'
import { runQuery } from '@/services/query'
import { mentionsOf, type DiscussionHost, type ForumOpener, type Viewer } from './contract'
import { openRecordView } from './openRecordView'

/** `ofRecord`: the forum was opened from the record, which then lies below and needs no way there. */
export function deedsOf(screen: DiscussionHost & ForumOpener, ofRecord: boolean): Deed[] {
  const { forumItemNavigator: stack, forumItem } = screen
  const { modelType, modelId, publicFlg } = forumItem ?? {}
  const people: Deed[] = [{ text: '添加人员', run: () => letIn(screen) }, { text: '人员列表', run: showViewers }]
  const record: Deed[] = isDiscussed(modelType)
    ? [{ text: `查看${DISCUSSED[modelType].noun}详情`, run: () => openRecordView(modelType, modelId, stack), stays: true }]
    : []
  return [...(publicFlg === 'Y' ? [] : people), ...(ofRecord ? [] : record)]

  function showViewers() {
    screen.getCurrentContacts()
    stack.pushPage('html/forum/forum.contacts.auth')
  }
}

/** Lets the author choose who may read his post. */
async function letIn({ forumItem, forumItemNavigator: stack }: DiscussionHost & ForumOpener): Promise<void> {
  const post = forumItem!
  if (post.createdBy !== root.user.id) return showAlert('只有此讨论组发起人才有权限添加人员!')
  const reply = await runQuery<Viewer[]>({
    path: '/mobile/forum/queryForumContactAuthList', params: { noteId: post.id }, refused: (message) => message, failed: '错误：请求失败,请稍后重试!',
  })
  // The picker marks those who are named here.
  if (reply) post.noticePersons = mentionsOf(reply.result)
  post.noticePersons ??= ''
  chooseMentioned(stack, { readers: post })
}

import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import { hasTags, toMarkup, toTyped } from '@/filters/typed'
import { photosArrived } from '@/photos/unsent'
import { chooseMentioned, tellMentioned } from '@/pickers/mentions'
import type { ForumItem } from '@/records/discussions'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import type { DiscussionHost } from './contract'
import type { Forum } from './forum.controller'
import { openRecordView } from './openRecordView'

export interface PostWriter {
  forumItem: ForumItem
  /** The post is there already. */
  isEdit: boolean
  forumPostedNavigator: PageStack
  getContacts(): void
  gotoForumModelItem(): Promise<unknown>
  submitForumNote(): Promise<void>
  goBack(): void
}

/** Which of the two lies below, if any: a record may do so as well. */
type Opener = Partial<Pick<Forum, 'forumNavigator' | 'initForum'> & Omit<DiscussionHost, 'modelType'>> & {
  modelType?: DiscussionHost['modelType'] | Forum['modelType']
}

export function forumPostedController(screen: PostWriter & Opener): void {
  const stack = createStack()
  const isOpen = stillOpen()
  const isEdit = screen.modelType === 'forumItem'
  const post = (root.forumItem ??= {})
  const model = root.forumModel
  // Tags that a desktop has set are edited as they are.
  const isMarkup = isEdit && hasTags(post.note)
  // The list and the discussion below show the post as it is until the change has been accepted.
  screen.forumItem = isEdit ? { ...post, note: isMarkup ? post.note! : toTyped(post.note ?? '') } : post
  screen.forumItem.id ||= getId()
  screen.forumItem.publicFlg ||= 'N'

  /** Goes back to where the post was begun. */
  function leave() {
    if (!isEdit) root.forumItem = undefined
    if (!isEdit && model) return model.modelNavigator.popPage()
    screen.initForum?.('created')
    const below = isEdit ? screen.forumItemNavigator : screen.forumNavigator
    below?.popPage()
  }

  Object.assign(screen, {
    isEdit,
    forumPostedNavigator: stack,
    getContacts() {
      screen.forumItem.noticePersons ??= ''
      chooseMentioned(stack, { readers: screen.forumItem })
    },
    gotoForumModelItem: async () => model && openRecordView(model.modelType, model.modelObj.id, model.modelNavigator),

    async submitForumNote() {
      const { forumItem } = screen
      if (isEmpty(forumItem.noteTitle?.trim())) return showAlert('标题不能为空!')
      if (!photosArrived(forumItem.id)) return
      const persons = forumItem.noticePersons?.trim() ?? ''
      const told = tellMentioned(persons, { note: persons + forumItem.noteTitle! })
      // Sent again, it no longer lets in whoever was taken out since.
      forumItem.contactsList = told ?? forumItem.contactsList?.filter((id) => persons.includes(`(${id})`))
      const note = isMarkup ? forumItem.note : toMarkup(forumItem.note ?? '')
      const tie = model && { modelId: model.modelObj.id, modelType: model.modelType }
      const reply = await runAction<ForumItem>({
        path: '/mobile/forum/forumNotePost',
        about: forumItem,
        // The page goes on showing the author's name.
        body: { ...forumItem, note, userName: root.user.id, noteUrls: root.forumPhotolist, ...tie },
        refused: '提交失败:',
        failed: '系统错误!',
      })
      if (!reply || !isOpen()) return
      if (isEdit) Object.assign(post, forumItem, { note }, reply.result)
      root.forumPhotolist = []
      if (!isEdit && model) showAlert('已创建讨论组,请到讨论组列表中查看!')
      leave()
    },

    goBack() {
      if (!isEdit) return leave()
      // People who were let in meanwhile stay so.
      screen.getCurrentContacts?.()
      screen.forumItemNavigator?.popPage()
    },
  } satisfies Partial<PostWriter>)
}

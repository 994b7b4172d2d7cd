import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { freshPost, getTitlePreSuffix, type ForumItem } from '@/records/discussions'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryPageInfo, spliceOne, type PageInfo } from '@/services/page'
import type { ForumOpener } from './contract'

export interface Forum extends ForumOpener {
  forumNavigator: PageStack
  forumPageInfo: PageInfo<ForumItem>
  softField: 'created' | 'replayNum'
  /** What the user wrote, or else what he replied to. */
  myForum: boolean
  myForumPageInfo: PageInfo<ForumItem>
  /** Tells the page that writes posts to return here. */
  modelType?: 'formList'
  searchMore(): void
  reload(): void
  /** `myForum` is given by the user's own posts. */
  getForumItem(post: ForumItem, myForum?: boolean): void
  initMyForum(ownerId: string, replayId: string): void
  searchMoreOfMine(): void
  toForumMyPosted(tab?: 'myForum' | 'myReplay'): void
  toForumPosted(): void
  delForumById(id: string): Promise<void>
  goBack(): void
}

const PATH = '/mobile/forum/queryByExamplePage'

/** Which record the posts are about, while the forum was opened from one. */
const ofRecord = () => root.forumModel && { modelId: root.forumModel.modelObj.id, modelType: root.forumModel.modelType }

const posts = (params: Record<string, unknown>) => queryPageInfo(pageInfo<ForumItem>(PATH, { ...params, ...ofRecord() }))

export function forumController(screen: Forum): void {
  const stack = createStack()
  const load = (searchText: string) => void (screen.forumPageInfo = posts({ searchText, softField: screen.softField }))
  const open = (post: ForumItem | undefined) => Object.assign(screen, { forumItem: (root.forumItem = post) })

  Object.assign(screen, {
    forumNavigator: stack,
    forumItem: undefined,
    isMe: false,
    initForum(softField) {
      screen.softField = softField
      load('')
    },
    searchMore: () => void (screen.forumPageInfo = queryNextPageInfo(screen.forumPageInfo)),
    reload: () => void (screen.forumPageInfo = queryPageInfo(screen.forumPageInfo)),
    getForumItem(post, myForum) {
      open(post)
      screen.isMe = myForum === false
      stack.pushPage('html/forum/forum.item')
    },

    initMyForum: (ownerId, replayId) => void (screen.myForumPageInfo = posts({ ownerId, replayId })),
    searchMoreOfMine: () => void (screen.myForumPageInfo = queryNextPageInfo(screen.myForumPageInfo)),
    toForumMyPosted(tab) {
      screen.myForum = tab !== 'myReplay'
      if (screen.myForum) screen.initMyForum(root.user.id, '')
      else screen.initMyForum('', root.user.id)
      if (!tab) stack.pushPage('html/forum/forum.my.posted')
    },
    async delForumById(id) {
      const request = { method: 'GET', path: '/mobile/forum/deleteById', body: { id } } as const
      const gone = await runAction({ ...request, done: '已删除', refused: '删除失败：', failed: '系统错误!' })
      // The list below would lead to a post that is no more.
      if (gone) for (const list of [screen.myForumPageInfo, screen.forumPageInfo]) spliceOne(list, id)
    },

    toForumPosted() {
      screen.modelType = 'formList'
      root.forumPhotolist = []
      open(freshPost())
      const post = root.forumItem!
      // Whoever is quicker has written a title of his own by then.
      if (root.forumModel) void getTitlePreSuffix(root.forumModel).then((title) => title && (post.noteTitle ||= title))
      stack.pushPage('html/forum/forum.posted')
    },

    goBack() {
      const { modelNavigator } = root.forumModel!
      screen.forumItem = root.forumModel = undefined
      modelNavigator.popPage()
    },
    goBackForumList() {
      open(undefined)
      screen.initForum('created')
      stack.popPage()
    },
  } satisfies Partial<Forum>)

  on('runsearch', ({ model, searchText }) => void (model === 'forumList' && load(searchText)))
  screen.initForum('created')
}

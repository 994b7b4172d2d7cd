import { agreed, showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { createStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import { toMarkup } from '@/filters/typed'
import { onPushPayload } from '@/platform/push'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryInto, spliceOne, type PageInfo } from '@/services/page'
import type { ForumItem } from '@/records/discussions'
import { recordEvent } from '@/services/readCounts'
import { mentionsOf, type DiscussionHost, type ForumOpener, type ForumReply, type Viewer } from '../forum/contract'
import { choosePictures } from './pictures'
import { deliver, forget, ownReply, unsentOf, type OwnReply } from './replies'
import { voiceController, type VoiceScreen } from './voice'

/** A reply on show; what the user wrote here knows how it stands with it. */
export type ShownReply = ForumReply & Partial<OwnReply>

export interface Thread extends DiscussionHost, ForumOpener, VoiceScreen {
  /** Still there while the page slides away, unlike `forumItem`. */
  post: ForumItem
  /** What the server has, the newest first. */
  replayPageInfo: PageInfo<ForumReply>
  /** What was written or pushed since the discussion was opened, and what never arrived; the newest first. */
  news: ShownReply[]
  /** All of it, the newest first. */
  replies(): ShownReply[]
  /** What is being typed. */
  text: string
  sendModel: 'text' | 'voice'
  /** Brings the newest reply into view. */
  toNewest(): void
  reload(): void
  older(): void
  changeSendModel(): void
  submitReply(): void
  addPictures(source: 'album' | 'camera'): Promise<void>
  sendAgain(reply: ShownReply): void
  deleteForumReply(reply: ShownReply): Promise<void>
  forumItemUpdate(): void
}

/** Each once: what others write meanwhile shifts the server's pages, and a push may tell of what is there. */
const unique = <R extends { id?: string }>(replies: R[]): R[] => [...new Map([...replies].reverse().map((reply) => [reply.id, reply])).values()].reverse()

function readReply(text: string): ForumReply | undefined {
  try {
    return JSON.parse(text) as ForumReply
  } catch {
    // Not everything that is pushed is a reply.
    return undefined
  }
}

export function forumItemController(screen: Thread): void {
  const post = screen.forumItem!
  const noteId = post.id!
  const isOpen = stillOpen()
  recordEvent({ OBJECT: 'forum', OBJ_ID: noteId }, 'read')

  function send(content: ForumReply, ahead?: Parameters<typeof ownReply>[1]) {
    const reply = ownReply({ ...content, noteId, pushAll: post.publicFlg === 'Y' }, ahead)
    screen.news.unshift(reply)
    screen.toNewest()
    void deliver(reply)
  }

  /** What the server shows has arrived, even where only its answer was lost. */
  function arrived() {
    const there = new Set(screen.replayPageInfo.list.map(({ id }) => id))
    for (const { id, written } of screen.news) if (written && there.has(id)) void forget(written.sent.id)
    screen.news = screen.news.filter(({ id }) => !there.has(id))
  }

  Object.assign(screen, {
    modelType: 'forumItem',
    forumItemNavigator: createStack(),
    pickContactsSubmit: true,
    noteId,
    post,
    sendModel: 'text',
    text: '',
    news: [],
    replies: () => unique([...screen.news, ...screen.replayPageInfo.list]),

    reload() {
      const params = { id: noteId, ...(screen.isMe && { isMe: 'Y' }) }
      queryInto(screen, 'replayPageInfo', pageInfo<ForumReply>('/mobile/forum/queryForumReplayList', params), arrived)
    },
    older() {
      const { currentCount, list: { length } } = screen.replayPageInfo
      screen.replayPageInfo = queryNextPageInfo(screen.replayPageInfo, (page) => {
        // The next page begins behind all rows that came, those left out included.
        page.currentCount = currentCount + page.list.length - length
        page.list = unique(page.list)
        arrived()
      })
    },
    getCurrentContacts() {
      queryInto(screen, 'currContactPageInfo', pageInfo<Viewer>('/mobile/forum/queryForumContactAuthList', { noteId }), ({ list }) => {
        post.noticePersons = mentionsOf(list)
      })
    },

    changeSendModel() {
      screen.sendModel = screen.sendModel === 'text' ? 'voice' : 'text'
      screen.text = ''
    },
    submitReply() {
      const { text } = screen
      if (!text.trim()) return showAlert('消息内容不能为空!')
      send({ reply: toMarkup(text), replyType: 'text' })
      screen.text = ''
    },
    async addPictures(source) {
      const pictures = await choosePictures(source)
      if (!pictures.length || !isOpen()) return
      send({ replyType: 'image', ...(source === 'camera' && { replyUrl: pictures[0]!.id }) }, { pictures })
    },
    sendAgain: (reply) => void (reply.isLost && deliver(reply as OwnReply)),

    async deleteForumReply(reply) {
      if (!(await agreed('是否删除聊天记录?', '操作警告'))) return
      const gone = await runAction({ path: '/mobile/forum/delForumReplyById', about: reply.id!, body: reply.written?.sent ?? reply, refused: (message) => message })
      if (!gone) return
      void forget(reply.id!)
      screen.news = screen.news.filter(({ id }) => id !== reply.id)
      spliceOne(screen.replayPageInfo, reply.id)
    },
    forumItemUpdate() {
      if (post.createdBy !== root.user.id) return showAlert('只有讨论组发起人才有权限修改!')
      screen.forumItemNavigator.pushPage('html/forum/forum.posted')
    },
  } satisfies Partial<Thread>)

  if (ROOT.CLIENT_TYPE === 'android') onPushPayload((text) => isOpen() && receive(text))

  function receive(text: string) {
    const reply = readReply(text)
    if (reply?.noteId !== noteId || screen.replies().some(({ id }) => id === reply.id)) return
    screen.news.unshift({ ...reply, isMe: reply.userId === root.user.id ? 'Y' : '' })
    screen.toNewest()
  }

  screen.reload()
  screen.getCurrentContacts()
  voiceController(screen, (voice) => send({ replyType: 'voice' }, { voice }))
  void unsentOf(noteId).then((unsent) => {
    screen.news = unique([...screen.news, ...unsent])
    arrived()
  })
}

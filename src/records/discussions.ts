import { toRaw } from 'vue'
import { ROOT } from '@/app/config'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { runQuery } from '@/services/query'

/** What is discussed, by kind: its name for titles, its words, and where it is asked for and looked at. */
export const DISCUSSED = {
  opty: { name: 'optyName', noun: '商机', path: '/mobile/opty/queryById', page: 'html/forum/forum.opty.item' },
  order: { name: 'orderNo', noun: '订单', path: '/mobile/order/queryById', page: 'html/forum/forum.order.item' },
  service: { name: 'abstracts', noun: '服务', path: '/mobile/service/queryById', page: 'html/forum/forum.service.item' },
  agreement_chn: { name: 'agrNumber', noun: '合同', path: '/mobile/agreement/queryAgreementById', page: 'html/forum/forum.agreement.item' },
  agreement_intel: { name: 'agrNumber', noun: '合同', path: '/mobile/agreement/queryAgreementById', page: 'html/forum/forum.agreement.item' },
} as const

export type DiscussedKind = keyof typeof DISCUSSED

export const isDiscussed = (kind: unknown): kind is DiscussedKind => typeof kind === 'string' && Object.hasOwn(DISCUSSED, kind)

/** A post, with which a discussion begins. */
export interface ForumItem {
  id?: string
  noteTitle?: string
  /** Markup: show it through `MarkupView` only. */
  note?: string
  /** 'Y': everybody may read it. Others are for their author and the people he lets in. */
  publicFlg?: 'Y' | 'N'
  platform?: string
  /** The author's name; a post that is sent has his id. */
  userName?: string
  created?: string
  createdBy?: string
  replayNum?: number
  imageList?: { id: string; url: string }[]
  /** Its photos once more, joined by commas. */
  noteUrl?: string
  noteUrls?: unknown[]
  /** Who takes part: "@张伟(EMP-02) " for each. */
  noticePersons?: string
  contactsList?: string[]
  /** The record that it is about; a free post has none. */
  modelId?: string
  modelType?: string
}

/** The record whose discussions the forum shows, and that new posts are about. */
interface ForumModel {
  modelObj: { id?: string }
  modelType: DiscussedKind
  /** The forum's screens open on it, over the record. */
  modelNavigator: PageStack
}

declare module '@/app/state' {
  interface Shared {
    /** The post that was opened last, or that is being written. */
    forumItem: ForumItem | undefined
    /** None while the forum was opened from the menu; opening a module forgets it. */
    forumModel: ForumModel | undefined
    forumPhotolist: unknown[]
  }
}

declare module '@/app/pages' {
  interface Pages {
    /** The list of posts, of all or of those about `forumModel`. */
    'html/forum/forum': undefined
    /** Writes the post in `forumItem`. */
    'html/forum/forum.posted': undefined
  }
}

/** A post that the user begins. */
export const freshPost = (): ForumItem => ({ platform: ['iphone', 'ipad'].includes(ROOT.CLIENT_TYPE) ? 'iPhone' : 'Android', userName: root.user.name })

/**
 * How the title of a discussion begins: the record's name between what the firm has set for its kind; nothing
 * unless both are set. Without an answer the user has been told, and it is undefined.
 */
export async function getTitlePreSuffix({ modelObj, modelType }: ForumModel): Promise<string | undefined> {
  let refused: string | undefined
  const reply = await runQuery<{ prefix?: string; suffix?: string } | null>({
    path: '/mobile/forum/getPreSuffixByType', params: { type: modelType }, refused: () => void (refused = ''), failed: '系统错误!',
  })
  if (!reply) return refused
  const { prefix, suffix } = reply.result ?? {}
  const name = (modelObj as Record<string, unknown>)[DISCUSSED[modelType].name]
  return prefix?.trim() && suffix ? `${prefix}${String(name ?? '')}${suffix}` : ''
}

/** What can be done about the discussions of a record. */
export const discuss = (model: ForumModel) => ({
  async write() {
    root.forumModel = model
    const noteTitle = await getTitlePreSuffix(model)
    // Whoever has gone elsewhere by then has other posts open.
    if (noteTitle === undefined || toRaw(root.forumModel) !== toRaw(model)) return
    Object.assign(root, { forumItem: { ...freshPost(), noteTitle }, forumPhotolist: [] })
    model.modelNavigator.pushPage('html/forum/forum.posted')
  },
  list() {
    root.forumModel = model
    model.modelNavigator.pushPage('html/forum/forum')
  },
})

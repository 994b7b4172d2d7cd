import type { PageStack } from '@/app/stack'
import type { ForumItem } from '@/records/discussions'
import type { PageInfo } from '@/services/page'

/** What the pages over the forum's list read of it. */
export interface ForumOpener {
  /** The list's own row: what changes in it shows in the list. */
  forumItem: ForumItem | undefined
  /** The discussion shows only the user's own replies. */
  isMe: boolean
  /** Loads the list anew, in this order and without a search. */
  initForum(softField: 'created' | 'replayNum'): void
  /** Leaves the discussion. */
  goBackForumList(): void
}

/** What the pages over a discussion read of it: the one to edit its post, the people picker, the list of its viewers. */
export interface DiscussionHost {
  /** Tells the page that writes posts to return here. */
  modelType: 'forumItem'
  forumItemNavigator: PageStack
  /** The people picker then stores whom it lets in. */
  pickContactsSubmit: true
  noteId: string
  currContactPageInfo: PageInfo<Viewer>
  getCurrentContacts(): void
}

/** Somebody who may read a post that is not public. */
export interface Viewer {
  contactId: string
  fatName: string
  username?: string
  orgName?: string
  posinName?: string
  firstLetter?: string
  enu?: string
  is_choose?: boolean
}

/** As a post names them: "@张伟(EMP-02) " for each. The people picker marks those it finds there. */
export const mentionsOf = (viewers: readonly Viewer[]): string => viewers.map(({ fatName, contactId }) => `@${fatName}(${contactId}) `).join('')

export interface ForumReply {
  id?: string
  noteId?: string
  /** Markup: show it through `MarkupView` only. */
  reply?: string
  /** Empty where a desktop wrote it: text and pictures together. */
  replyType?: 'text' | 'image' | 'voice' | ''
  imageList?: { id: string; url: string }[]
  attachment?: { id: string; attachmentPath?: string }
  userId?: string
  userName?: string
  /** 'Y' on the user's own. */
  isMe?: 'Y' | ''
  newMsg?: 'Y' | 'N'
  pushAll?: boolean
  replyUrl?: string
}

declare module '@/app/pages' {
  interface Pages {
    /** The discussion of `forumItem`. */
    'html/forum/forum.item': undefined
    'html/forum/forum.my.posted': undefined
    'html/forum/forum.contacts.auth': undefined
    'html/forum/forum.opty.item': undefined
    'html/forum/forum.order.item': undefined
    'html/forum/forum.service.item': undefined
    'html/forum/forum.agreement.item': undefined
  }
}

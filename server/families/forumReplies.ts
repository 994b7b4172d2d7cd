/*
 * Lists, saves and removes the replies to forum posts. Listing and saving both ask mayReadPost
 * about the post that a reply names, so whoever can't read a post neither sees its replies nor
 * adds one.
 */
import { refuse } from '../envelope.ts'
import type { Call, Family } from '../family.ts'
import { mayReadPost } from './forum.ts'

const mayRead = (noteId: unknown, call: Call) => {
  // An id without a post counts as unreadable: the list stays empty and a reply is refused.
  const post = call.store.get('forumPost', noteId)
  return post !== undefined && mayReadPost(post, call)
}

/** What was answered to posts. */
export const forumReplies: Family = (api) => {
  api.list('/mobile/forum/queryForumReplayList', {
    kind: 'forumReply',
    where: (row, call) => row.noteId === call.params.id && mayRead(row.noteId, call),
    filters: { isMe: (row, _value, { user }) => row.createdBy === user.id },
    sort: '-created',
    map: (row, { store, user }) => ({
      ...row, userId: row.createdBy, userName: store.get('emp', row.createdBy)?.name, isMe: row.createdBy === user.id ? 'Y' : '',
    }),
  })
  api.save('/mobile/forum/forumReplay', { kind: 'forumReply', check: (row, call) => void (mayRead(row.noteId, call) || refuse('无权回复该讨论')) })
  api.remove('/mobile/forum/delForumReplyById', { kind: 'forumReply' })
}

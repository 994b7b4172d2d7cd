/*
 * Keeps discussions with their replies and the people who may read the private ones. A post is
 * stored bare; asShown adds the author's name, reply count, photos and viewers from other records
 * on each reading, and the check in POST strips them again before saving. Viewers are forumMember
 * rows, added by saving a post or by contactsInsert and removed by contactsInsert or with the
 * post. mayReadPost decides who gets to see a post in the list and who may ask for its viewers.
 */
import { entry, isBlank } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { photosOf } from '../../photos.ts'
import { mayReadPost } from '../../posts.ts'
import { save, type SaveOptions } from '../../saving.ts'
import { page } from '../../selection.ts'
import type { Row, Store } from '../../store.ts'
import { addressEntry } from '../settings.ts'

/** What the titles of discussions begin and end with, by the kind of record; of others nobody has said. */
const TITLES: Record<string, { prefix: string; suffix: string }> = {
  opty: { prefix: '商机讨论：', suffix: '怎么跟进' },
  service: { prefix: '服务讨论：', suffix: '怎么处理' },
  agreement_chn: { prefix: '合同', suffix: '的讨论' },
  agreement_intel: { prefix: '合同', suffix: '的讨论' },
}

const viewersOf = (store: Store, noteId: unknown) => store.list('forumMember').filter((row) => row.noteId === noteId)

/**
 * The row's id is made of post and employee, such as 'P1-EMP-01', so letting somebody in twice
 * leaves one row. Ids without an employee, the empty one included, are passed over silently.
 */
function letIn(noteId: string, people: unknown[], { store, user }: Call): void {
  for (const empId of people) {
    if (store.get('emp', empId)) store.put('forumMember', { id: `${noteId}-${String(empId)}`, noteId, empId, createdBy: user.id })
  }
}

const repliesTo = (post: Row, store: Store) => store.list('forumReply').filter(({ noteId }) => noteId === post.id)

/** A post with what is known of it elsewhere: its author, replies, photos, and who may read it. */
function asShown(post: Row, call: Call) {
  const { store } = call
  const imageList = photosOf('forum', post.id, call).map(({ id, bigurl: url }) => ({ id, url }))
  const noticePersons = viewersOf(store, post.id).map(({ empId }) => `@${store.get('emp', empId)?.name}(${String(empId)}) `).join('')
  return {
    ...post, userName: store.get('emp', post.createdBy)?.name, replayNum: repliesTo(post, store).length,
    imageList, noteUrl: imageList.map(({ url }) => url).join(), noticePersons,
  }
}

/** Kept elsewhere. With the next change of the post the last one would bring back whoever has been taken off since. */
const SHOWN = ['userName', 'replayNum', 'imageList', 'noteUrl', 'noteUrls', 'noticePersons', 'contactsList']

const POST: SaveOptions = {
  kind: 'forumPost',
  // Changes the row in place before it is stored. The viewers must be let in before the loop below
  // deletes contactsList from the post.
  check(post, call) {
    if (isBlank(post.noteTitle)) refuse('标题不能为空')
    post.publicFlg = post.publicFlg === 'Y' ? 'Y' : 'N'
    // Wrapping and flattening accepts a single id, a list or nothing: 'EMP-01' becomes ['EMP-01'],
    // a missing field an empty list. This only adds viewers; leaving somebody out of the list
    // doesn't remove him.
    letIn(post.id, [post.contactsList ?? []].flat(), call)
    for (const field of SHOWN) delete post[field]
  },
}

export const forum: Family = (api) => {
  api.get('/mobile/forum/queryByExamplePage', (call) => {
    const { store, user, params } = call
    // ownerId and replayId only switch their conditions on; their values are never compared.
    const { modelId, modelType, ownerId, replayId, softField } = params
    // Without a search the text is empty, and as every string contains the empty one, no post is
    // dropped.
    const text = params.searchText?.trim().toLowerCase() ?? ''
    const posts = store.list('forumPost').filter(
      (post) =>
        mayReadPost(post, call) &&
        (!modelId || (post.modelId === modelId && post.modelType === modelType)) &&
        // Whoever is named: own posts and replies are those of the user who asks.
        (!ownerId || post.createdBy === user.id) &&
        (!replayId || repliesTo(post, store).some(({ createdBy }) => createdBy === user.id)) &&
        [post.noteTitle, post.note].some((field) => String(field ?? '').toLowerCase().includes(text)),
    )
    // Newest first. Sorting is stable, so posts with the same created keep the reversed order of
    // the store.
    const shown = posts.reverse().map((post) => asShown(post, call)).sort((one, other) => String((other as Row).created).localeCompare(String((one as Row).created)))
    // A second stable sort on top of the first: posts with equally many replies stay newest first.
    if (softField === 'replayNum') shown.sort((one, other) => other.replayNum - one.replayNum)
    return page(shown, {}, call)
  })

  api.each('/mobile/forum/forumNotePost', (post, call) => asShown(save(post, POST, call), call))
  api.remove('/mobile/forum/deleteById', {
    kind: 'forumPost',
    lines: { kind: 'forumReply', field: '', head: 'noteId' },
    // The replies go as lines of the post, but the viewers are a kind of their own and have to be
    // removed here. viewersOf returns a new array, so removing rows during the loop doesn't upset
    // it.
    check: ({ id }, { store }) => viewersOf(store, id).forEach((row) => store.remove('forumMember', row.id)),
  })
  api.get('/mobile/forum/getPreSuffixByType', ({ params }) => entry(TITLES, params.type) ?? { prefix: '', suffix: '' })

  api.get('/mobile/forum/queryForumContactAuthList', (call) => {
    const { store, params } = call
    const post = store.get('forumPost', params.noteId)
    if (!post || !mayReadPost(post, call)) return refuse('讨论不存在或无权查看')
    // The empty array makes flatMap skip a viewer whose employee record is gone.
    const people = viewersOf(store, post.id).flatMap(({ empId }) => store.get('emp', empId) ?? [])
    // id is that of the membership row, while contactId is the employee's, the form that
    // removeList expects.
    return page(people.map((emp) => ({ ...addressEntry(emp, store), id: `${post.id}-${emp.id}`, contactId: emp.id })), { pageSize: 500 }, call)
  })
  api.post('/mobile/forum/contactsInsert', (call) => {
    const { store, user, body } = call
    const noteId = String(body.noteId ?? '')
    // For an unknown post the comparison is with undefined, so it is refused as well. Being a
    // viewer isn't enough; only the author may change the list.
    if (store.get('forumPost', noteId)?.createdBy !== user.id) refuse('无权修改该讨论的可见人员')
    // Removing and adding succeed or fail together. Removal comes first, so somebody named in both
    // lists ends up as a viewer.
    store.transaction(() => {
      for (const id of [body.removeList ?? []].flat()) store.remove('forumMember', `${noteId}-${String(id)}`)
      // contactId holds ids separated by commas. An empty text splits into one empty id, which
      // letIn passes over.
      letIn(noteId, String(body.contactId ?? '').split(','), call)
    })
  })
}

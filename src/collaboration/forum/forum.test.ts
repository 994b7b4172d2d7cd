import { beforeEach, expect, test } from 'vitest'
import { emit } from '@/app/events'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { PersonRow } from '@/pickers/rows'
import { discuss, type DiscussedKind, type ForumItem } from '@/records/discussions'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import type { DiscussionHost } from './contract'
import { deedsOf } from './deeds'
import { forumController, type Forum } from './forum.controller'
import { forumPostedController, type PostWriter } from './posted.controller'

const RECORD = { id: 'OP1', optyName: '早餐奶' }
const tie = (modelNavigator = createStack()) => (root.forumModel = { modelObj: RECORD, modelType: 'opty', modelNavigator })
const people = (...names: string[]) => names.map((fatName) => ({ id: `U-${fatName}`, fatName }) as PersonRow)
const paths = (stack: { pages: readonly { path: string }[] }) => stack.pages.map(({ path }) => path.slice('html/forum/'.length))

beforeEach(() => {
  Object.assign(root, { forumModel: undefined, forumItem: undefined, noticePersons: undefined })
  Object.assign(server.answers, {
    queryByExamplePage: ok([{ id: 'P1', noteTitle: '冰柜', createdBy: 'U1', pageSize: 20 }]), insertMessage: ok(), insertCrmMsg: ok(),
    forumNotePost: (sent: object) => ok({ ...sent, userName: '张伟' }), getPreSuffixByType: ok({ prefix: '关于', suffix: '的讨论' }),
  })
})

test('the list of a record asks for its posts alone, whatever is searched, sorted or written', async () => {
  const record = createStack()
  discuss(tie(record)).list()
  const forum = open<Forum>(forumController)
  emit('runsearch', { model: 'forumList', searchText: '牛奶' })
  emit('runsearch', { model: 'dotList', searchText: '别处' })
  forum.initForum('replayNum')
  forum.toForumMyPosted()
  forum.toForumMyPosted('myReplay')
  await settled()
  const asked = server.sentTo('queryByExamplePage')
  expect(asked.map(({ searchText, softField, ownerId, replayId }) => [searchText, softField, ownerId, replayId])).toEqual([
    ['', 'created', undefined, undefined], ['牛奶', 'created', undefined, undefined], ['', 'replayNum', undefined, undefined],
    [undefined, undefined, 'U1', ''], [undefined, undefined, '', 'U1'],
  ])
  expect(asked.every(({ modelId, modelType }) => modelId === 'OP1' && modelType === 'opty')).toBe(true)
  forum.goBack()
  expect([record.pages, root.forumModel]).toEqual([[], undefined])
})

test('a discussion shows only own replies when it was opened from them', () => {
  const forum = open<Forum>(forumController)
  const post = { id: 'P1' }
  const opened = [[post], [post, true], [post, false]].map((args) => {
    forum.getForumItem(...(args as [ForumItem, boolean?]))
    return forum.isMe
  })
  expect([opened, root.forumItem === forum.forumItem]).toEqual([[false, false, true], true])
})

test.each<[string, unknown, string | undefined]>([
  ['both set', ok({ prefix: '关于', suffix: '的讨论' }), '关于早餐奶的讨论'],
  ['no suffix', ok({ prefix: '关于', suffix: '' }), ''],
  ['a blank prefix', ok({ prefix: ' ', suffix: '的讨论' }), ''],
  ['a refusal', refused(), ''],
  ['no answer', undefined, undefined],
])('the title of a discussion about a record, with %s', async (_case, answer, title) => {
  server.answers.getPreSuffixByType = answer as ReturnType<typeof ok>
  const model = tie()
  await discuss(model).write()
  expect([root.forumItem?.noteTitle, paths(model.modelNavigator), said()]).toEqual(
    title === undefined ? [undefined, [], ['系统错误!']] : [title, ['forum.posted'], []],
  )
})

test('from the list the page opens at once, and a title that was typed meanwhile stays', async () => {
  tie()
  const forum = open<Forum>(forumController)
  forum.toForumPosted()
  const first = open<PostWriter>(forumPostedController, {}, forum)
  await settled()
  expect(first.forumItem.noteTitle).toBe('关于早餐奶的讨论')
  forum.toForumPosted()
  const second = open<PostWriter>(forumPostedController, {}, forum)
  second.forumItem.noteTitle = '自己的'
  await settled()
  expect(second.forumItem.noteTitle).toBe('自己的')
})

test('who is named hears of the post; refused or lost on the way it stays, and goes out again as the same one', async () => {
  const forum = open<Forum>(forumController)
  forum.toForumPosted()
  const page = open<PostWriter>(forumPostedController, {}, forum)
  await page.submitForumNote()
  Object.assign(page.forumItem, { noteTitle: '夜班', noticePersons: '@李明(U-李明) @王芳(U-王芳) @孙丽娟(U-9) ' })
  // One was chosen for another post, and her name begins like a reader's.
  root.noticePersons = people('王芳', '李明', '孙丽')
  server.answers.forumNotePost = refused('标题重复')
  await page.submitForumNote()
  server.answers.forumNotePost = undefined
  await page.submitForumNote()
  expect([said(), page.forumItem.userName, forum.forumNavigator.pages.length]).toEqual([['标题不能为空!', '提交失败:标题重复', '系统错误!'], '张伟', 1])
  page.forumItem.noticePersons = '@李明(U-李明) '
  server.answers.forumNotePost = ok()
  await page.submitForumNote()
  const pushNote = '@李明(U-李明) @王芳(U-王芳) @孙丽娟(U-9)夜班'
  expect(server.sentTo('insertMessage')).toEqual([[{ login: 'U-李明', pushNote }, { login: 'U-王芳', pushNote }]])
  expect(server.sentTo('insertCrmMsg')).toEqual([{ msgContent: pushNote, msgType: '消息', msgTitle: '@消息' }])
  const posts = server.sentTo('forumNotePost')
  expect(new Set(posts.map(({ id }) => id)).size).toBe(1)
  expect(posts.at(-1)).toMatchObject({ userName: 'U1', publicFlg: 'N', noteUrls: [], contactsList: ['U-李明'] })
  expect(forum.forumNavigator.pages).toEqual([])
})

/** A discussion over the forum's list, and the page that edits its post. */
function edit() {
  const forum = open<Forum>(forumController)
  forum.getForumItem({ id: 'P1', noteTitle: '冰柜', publicFlg: 'N', createdBy: 'U1' })
  const stack = createStack()
  const discussion = open(() => {}, { modelType: 'forumItem', forumItemNavigator: stack, noteId: 'P1', getCurrentContacts: () => {} } as Partial<DiscussionHost>, forum)
  stack.pushPage('html/forum/forum.posted')
  return { forum, stack, page: open<PostWriter>(forumPostedController, {}, discussion) }
}

test('an edited post changes in its discussion once it is accepted, and not before; one about a record too', async () => {
  tie()
  const { forum, stack, page } = edit()
  Object.assign(page.forumItem, { noteTitle: '冰柜检查', note: '温度<a区' })
  expect(forum.forumItem!.noteTitle).toBe('冰柜')
  await page.submitForumNote()
  expect([forum.forumItem, stack.pages, paths(forum.forumNavigator)]).toMatchObject([
    { noteTitle: '冰柜检查', note: '温度&lt;a区', userName: '张伟' }, [], ['forum.item'],
  ])

  const other = edit()
  other.page.forumItem.noteTitle = '没写完'
  other.page.goBack()
  expect([other.forum.forumItem!.noteTitle, other.stack.pages]).toEqual(['冰柜', []])
})

const PEOPLE = ['添加人员', '人员列表']
test.each<[publicFlg: 'Y' | 'N', modelType: DiscussedKind | 'lead' | undefined, ofRecord: boolean, texts: string[]]>([
  ['N', 'opty', false, [...PEOPLE, '查看商机详情']],
  ['N', 'opty', true, PEOPLE],
  ['Y', 'agreement_intel', false, ['查看合同详情']],
  ['Y', 'service', true, []],
  ['Y', undefined, false, []],
  ['N', 'lead', false, PEOPLE],
])('the menu of a discussion: public %s, about %s, from its record %s', (publicFlg, modelType, ofRecord, texts) => {
  const screen = { forumItem: { publicFlg, modelType }, forumItemNavigator: createStack() } as unknown as Parameters<typeof deedsOf>[0]
  expect(deedsOf(screen, ofRecord).map(({ text }) => text)).toEqual(texts)
})

test('only the author lets people in; those who were in already are marked', async () => {
  server.answers.queryForumContactAuthList = ok([{ contactId: 'U2', fatName: '李明' }, { contactId: 'U3', fatName: '王芳' }])
  const forumItemNavigator = createStack()
  const letIn = (createdBy: string) => {
    const forumItem: ForumItem = { id: 'P1', createdBy }
    const [first] = deedsOf({ forumItem, forumItemNavigator } as unknown as Parameters<typeof deedsOf>[0], false)
    return Promise.resolve(first!.run()).then(() => forumItem.noticePersons)
  }
  expect(await letIn('U9')).toBeUndefined()
  expect([said(), forumItemNavigator.pages.length]).toEqual([['只有此讨论组发起人才有权限添加人员!'], 0])
  expect([await letIn('U1'), forumItemNavigator.pages.map(({ data }) => data)]).toMatchObject(['@李明(U2) @王芳(U3) ', [{ readers: { id: 'P1' } }]])
})

import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import type { ForumReply } from '../forum/contract'
import { forumItemController, type Thread } from './thread.controller'
import { recordingName } from './voice'

const chosen = vi.hoisted(() => ({ photos: [] as Blob[] }))
vi.mock('@/platform/camera', () => ({ pickPhotos: async () => chosen.photos, takePhoto: async () => chosen.photos[0] }))
vi.mock('@/photos/watermark', () => ({ compress: async (photo: Blob) => ({ jpeg: photo }) }))

/** Pushes to the app, and the sounds that its microphone takes. */
const device = { push: (_message: { type: string; text: string }) => {}, fail: (_why: Error) => {}, stop: () => {} }
beforeEach(() => {
  Object.assign(globalThis, {
    phone: {
      onPushMessage: (run: typeof device.push) => (device.push = run),
      record: () => ({
        stop: () => device.stop(),
        ended: new Promise((resolve, reject) => Object.assign(device, { stop: () => resolve(new Blob(['sound'])), fail: reject })),
      }),
    },
  })
  return () => delete (globalThis as { phone?: object }).phone
})

let posts = 0
const replies = (from: number, length = 20): ForumReply[] => Array.from({ length }, (_, i) => ({ id: `R${from - i}`, reply: '好', pageSize: 20 }))

function discuss(given: Partial<Thread> = {}) {
  server.answers.queryForumContactAuthList = ok([])
  server.answers.queryForumReplayList ??= ok([])
  const forumItem = { id: `P${++posts}`, publicFlg: 'Y', createdBy: 'U1' } as const
  return open(forumItemController, { forumItem, toNewest: () => {}, ...given })
}
const write = (thread: Thread, text: string) => {
  thread.text = text
  thread.submitReply()
}
const states = (thread: Thread) => thread.replies().map(({ reply, isLost, newMsg }) => [reply, isLost, newMsg])

test('a reply that got no answer stays with its writer, also when he comes back, and is sent again as the same one', async () => {
  const thread = discuss()
  await settled()
  write(thread, ' ')
  write(thread, '库存<3箱')
  expect([said(), thread.text, states(thread)]).toEqual([['消息内容不能为空!'], '', [['库存&lt;3箱', false, 'Y']]])
  await settled()
  expect(states(thread)).toEqual([['库存&lt;3箱', true, 'N']])
  thread.close()

  server.answers.forumReplay = ok()
  const again = discuss({ forumItem: thread.forumItem })
  await settled()
  again.sendAgain(again.replies()[0]!)
  await settled()
  expect(states(again)).toEqual([['库存&lt;3箱', false, 'N']])
  const [first, second] = server.sentTo('forumReplay')
  expect(first).toMatchObject({ noteId: thread.noteId, replyType: 'text', pushAll: true })
  expect(second).toEqual(first)
})

test('a reply whose answer alone was lost is shown once, as the server has it', async () => {
  const thread = discuss()
  write(thread, '收到')
  await settled()
  server.answers.queryForumReplayList = ok([{ id: thread.replies()[0]!.id, reply: '收到' }])
  thread.close()
  for (const _ of ['once', 'again']) {
    const again = discuss({ forumItem: thread.forumItem })
    await settled()
    expect(states(again)).toEqual([['收到', undefined, undefined]])
  }
})

test('pictures go ahead of their reply, in the order of their choice, and never with another one', async () => {
  const thread = discuss()
  chosen.photos = ['one', 'two', 'three'].map((text) => new Blob([text]))
  let stored = 0
  server.answers.upsert = (picture) => (++stored === 2 ? refused('太大') : ok({ id: picture.id, url: 'stored' }))
  server.answers.forumReplay = ok()
  await thread.addPictures('album')
  write(thread, '文字')
  await vi.waitFor(() => expect(said()).toEqual(['保存失败:太大']))
  await settled()
  expect(server.sentTo('forumReplay')).toMatchObject([{ replyType: 'text', reply: '文字' }])

  const lost = thread.replies().find(({ isLost }) => isLost)!
  thread.sendAgain(lost)
  await vi.waitFor(() => expect(server.sentTo('forumReplay')).toHaveLength(2))
  const reply = server.sentTo('forumReplay')[1] as ForumReply
  expect([reply.replyType, reply.imageList?.map(({ id }) => id)]).toEqual(['image', lost.imageList!.map(({ id }) => id)])
  // The first one was there already.
  expect(stored).toBe(4)
})

test('older pages join on without gaps or doubles, whatever was written meanwhile', async () => {
  server.answers.queryForumReplayList = ({ currentCount }) => ok(currentCount ? replies(42 - Number(currentCount)) : replies(40))
  const thread = discuss({ isMe: true })
  await settled()
  const push = (reply: object, type = 'payload') => device.push({ type, text: JSON.stringify(reply) })
  push({ id: 'R41', noteId: thread.noteId, userId: 'U1' })
  push({ id: 'R41', noteId: thread.noteId, userId: 'U1' })
  push({ id: 'R42', noteId: thread.noteId, userId: 'U2' })
  push({ id: 'R43', noteId: 'another' })
  push({ id: 'R44', noteId: thread.noteId }, 'other')
  device.push({ type: 'payload', text: '公告' })
  thread.older()
  await settled()
  expect(thread.replies().map(({ id }) => id)).toEqual(Array.from({ length: 40 }, (_, i) => `R${42 - i}`))
  expect(thread.replies().slice(0, 2).map(({ isMe }) => isMe)).toEqual(['', 'Y'])
  thread.older()
  expect(server.sentTo('queryForumReplayList').map(({ isMe, currentCount }) => [isMe, currentCount])).toEqual([['Y', 0], ['Y', 20], ['Y', 40]])
})

test('only the author edits his post', () => {
  const thread = discuss({ forumItem: { id: 'P', createdBy: 'U2' } })
  thread.forumItemUpdate()
  expect([said(), thread.forumItemNavigator.pages.length]).toEqual([['只有讨论组发起人才有权限修改!'], 0])
})

test('a voice counts when the button was held for more than a second', async () => {
  const now = vi.spyOn(Date, 'now')
  const hold = async (milliseconds: number, end = () => {}) => {
    now.mockReturnValue(5000)
    thread.press()
    end()
    await settled()
    now.mockReturnValue(5000 + milliseconds)
    thread.release()
    await settled()
  }
  const thread = discuss()
  server.answers.forumReplay = ok()
  await hold(1000)
  await hold(2000, () => device.fail(new Error('busy')))
  expect([said(), thread.replies()]).toEqual([['长按时间太短!录音失败!', '录音失败,请重试!'], []])
  // Nobody takes the file.
  await hold(1001)
  expect([said().at(-1), states(thread)]).toEqual(['发送语音信息失败!请重试!', [[undefined, true, 'N']]])
  server.answers.fileUpload = { success: true, attachment: { id: 'V1' } }
  thread.sendAgain(thread.replies()[0]!)
  await settled()
  expect(server.sentTo('forumReplay')).toMatchObject([{ id: thread.replies()[0]!.id, replyType: 'voice', attachment: { id: 'V1' } }])

  ROOT.CLIENT_TYPE = 'web'
  await hold(2000)
  expect(said().at(-1)).toBe('暂不支持该平台语音发送!')
  now.mockRestore()
  expect(recordingName(new Date(2017, 4, 9, 9, 5, 7))).toBe('1174957.arm')
})

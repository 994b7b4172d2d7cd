import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { ok, open, said, server, settled } from '@/test.kit'
import { fansController, sendmsgController, SEARCH_MODEL } from './fans.controller'

test('tabs ask for a category, a search asks among all and leaves the tab marked', async () => {
  server.answers.queryByWeixin = ok([])
  const fans = open(fansController)
  fans.initfans('活跃粉丝')
  emit('runsearch', { model: SEARCH_MODEL, searchText: '小满' })
  emit('runsearch', { model: 'forumList', searchText: '别的' })
  await settled()
  const page = { currentCount: 0, totalFlag: false }
  expect(server.sentTo('queryByWeixin')).toEqual([
    { ...page, searchText: '', fansCategory: '全部粉丝', fansType: 'all' },
    { ...page, searchText: '', fansCategory: '活跃粉丝', fansType: 'active' },
    { ...page, searchText: '小满' },
  ])
  expect(fans.category).toBe(1)
})

test('a message that did not go out keeps its text, and is the same one when it is sent again', async () => {
  server.answers.queryCustomMsg = ok([])
  const chat = open(sendmsgController, { msgItem: { openId: 'o1', msg: '您好' }, toNewest: () => {} })
  await chat.sendmessage()
  server.answers.sendCustomMsg = { success: false, result: '已取消关注' }
  await chat.sendmessage()
  expect([chat.msgItem.msg, said()]).toEqual(['您好', ['系统错误！', '发送消息失败:已取消关注']])
  server.answers.sendCustomMsg = ok()
  await chat.sendmessage()
  expect(chat.msgItem.msg).toBe('')
  delete server.answers.sendCustomMsg
  for (const words of ['周六见', '周日见']) {
    chat.msgItem.msg = words
    await chat.sendmessage()
  }
  const sent = server.sentTo('sendCustomMsg')
  expect(sent[0]).toMatchObject({ openId: 'o1', msg: '您好', crmUserId: 'U1' })
  // Other words are another message: the first ones may have arrived.
  expect(sent.map(({ id }) => sent.findIndex((first) => first.id === id))).toEqual([0, 0, 0, 3, 4])
})

import { expect, test } from 'vitest'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { filteredList } from './filtered'
import { subRecordsController, type SubRecord, type SubRecords, type SubRecordScreen } from './subRecords'

interface Title extends SubRecord {
  text?: string
}
const titles: SubRecords<Title> = {
  add: '添加', item: 'html/dealer/bill.item', path: '/mobile/title', lines: () => [], fresh: () => ({}), rows: [], checks: [{ field: 'text', text: '请输入抬头!' }],
}

function tab(more: Partial<SubRecords<Title>> = {}) {
  server.answers.queryPage = ok([{ id: 'T1', text: '甲' }])
  const list = filteredList<Title, object>({ path: '/mobile/title/queryPage', defaults: () => ({}), waits: true })
  const screen = open<SubRecordScreen<Title>>((screen) => subRecordsController(screen, { ...titles, ...more }, list))
  const tap = (text: string) => screen.actions().find((action) => action.text === text)!.run()
  return { screen, list, tap }
}

test('a new record is one, however often it is sent, and the list asks for it', async () => {
  const { screen, tap } = tab({ keepsRows: true })
  screen.newRecord()
  expect(screen.actions().map(({ disabled }) => Boolean(disabled))).toEqual([false, true, false])
  await tap('保存')
  screen.subRecord.text = '乙'
  server.answers.upsert = refused('忙')
  await tap('保存')
  server.answers.upsert = (sent) => ok(sent)
  await tap('保存')
  await settled()
  const [first, second] = server.sentTo('upsert')
  expect([second!.id, screen.subRecordNavigator.pages, server.sentTo('queryPage').length]).toEqual([first!.id, [], 1])
  expect(said()).toEqual(['请输入抬头!', '保存失败:忙', '保存成功!'])
})

test.each([[true, 1], ['deleting', 2]] as const)('rows that keep themselves (%s) are asked for %d times with a change', async (keepsRows, asked) => {
  server.answers.upsert = (sent) => ok(sent)
  const { screen, list, tap } = tab({ keepsRows })
  list.find()
  await settled()
  screen.openRecord(list.list.list[0]!)
  await tap('保存')
  await settled()
  expect(server.sentTo('queryPage')).toHaveLength(asked)
})

test.each(
  [[true, 1, 0], ['deleting', 1, 0], [undefined, 2, 1]] as const
)('rows that keep themselves (%s) are asked for %d times after a deletion', async (keepsRows, asked, left) => {
  Object.assign(server.answers, { deleteById: ok() })
  const { screen, list, tap } = tab(keepsRows && { keepsRows })
  list.find()
  await settled()
  screen.openRecord(list.list.list[0]!)
  await tap('删除')
  await settled()
  expect([server.sentTo('deleteById'), server.sentTo('queryPage').length, list.list.list.length]).toEqual([[{ id: 'T1' }], asked, left])
})

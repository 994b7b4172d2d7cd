import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import { ok, open, server } from '@/test.kit'
import { seeInventoryController, type Stock } from './stock.controller'

test.each([
  ['my', 1], ['subOrg', 3], ['all', 4],
] as const)('with the role level %s a dealer chooses among %d views, and each list begins with his own records', (level, count) => {
  root.ROLE_LEVEL = level
  server.answers.queryByExamplePage = ok([])
  const screen = open<Stock>(seeInventoryController)
  expect(screen.CURRENT_TOP_SHOW).toHaveLength(count)
  const { value, security } = screen.CURRENT_TOP_SHOW.at(-1)!
  emit('headertabselect', { topmode: 'storageList', topvalue: value })
  emit('runsearch', { model: 'storageList', searchText: '中心仓' })
  screen.choose('transaction')
  expect([screen.currentvalue, screen.CURRENT_TOP_SHOW.length]).toEqual(['我的库存交易明细', count])
  expect(server.sent.map(([, sent]) => [sent.searchText, sent.security])).toEqual([['', 'my'], ['', security], ['中心仓', security], ['', 'my']])
})

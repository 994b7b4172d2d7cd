import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import type { MenuItem } from '@/services/auth'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { dailyItemController, type DailyItem } from './report.controller'
import { dailyReportController, type DailyReport, type DailyReports } from './reports.controller'

const view = (name: string, securityMode: string) => ({ name, securityMode, orderNum: 1 })
const lists = (...views: ReturnType<typeof view>[]) => {
  root.currentMenu = { code: 'daily', name: '日报', securityMenuList: views } as unknown as MenuItem
  return open<DailyReports>(dailyReportController)
}
const MINE = view('我的日报', 'my')
const CIRCLE = view('工作圈', 'all')
const queries = () => server.sentTo('queryByExamplePage').map(({ security, publicFlg, orgId, searchText }) => [security, publicFlg, orgId, searchText])

test.each([
  [{ org_type: 'Region' }, undefined, 'O1'],
  [{ org_type: '大区', marketingCenterType: 'FreshSalesCenter' }, undefined, 'O1'],
  [{ org_type: 'Office', parentOrgId: '' }, undefined, 'O1'],
  [{ org_type: 'Office' }, 'Region', 'ABOVE'],
  [{ org_type: 'Region', marketingCenterType: 'FreshSalesCenter' }, 'District', 'ABOVE'],
] as const)('the work circle of %o is looked up as %s', async (user, asked, orgId) => {
  Object.assign(root.user, { parentOrgId: 'O0', ...user })
  server.answers = { ...server.answers, queryByExamplePage: ok([]), queryParentOrgId: ok(null, { orgId: 'ABOVE' }) }
  const screen = lists(CIRCLE, MINE)
  await settled()
  expect(server.sentTo('queryParentOrgId')).toEqual(asked ? [{ org_id: 'O1', org_type: asked }] : [])
  emit('runsearch', { model: 'dailyReportList', searchText: '冰柜' })
  emit('headertabselect', { topmode: 'dailyReportList', topvalue: '我的日报' })
  expect(queries()).toEqual([['all', 'Y', orgId, ''], ['all', 'Y', orgId, '冰柜'], ['my', '', 'O1', '']])
  expect(screen.currentvalue).toBe('我的日报')
})

test('without a type of organisation there is no work circle, and a late one fills no other view', async () => {
  Object.assign(root.user, { org_type: '', parentOrgId: 'O0' })
  const screen = lists(CIRCLE, MINE)
  expect([said(), queries(), screen.dailyReportPageInfo.endMessage]).toEqual([['当前用户的组织类型为空，请正确维护'], [], '无记录'])

  root.user.org_type = 'Office'
  let answer = () => {}
  server.answers.queryParentOrgId = () => new Promise((resolve) => (answer = () => resolve(ok(null, { orgId: 'ABOVE' }))))
  server.answers.queryByExamplePage = ok([])
  screen.reload()
  await settled()
  // A search waits for the organisation too.
  emit('runsearch', { model: 'dailyReportList', searchText: '冰柜' })
  answer()
  await settled()
  expect(queries()).toEqual([['all', 'Y', 'ABOVE', '冰柜']])
  screen.initData()
  emit('headertabselect', { topmode: 'dailyReportList', topvalue: '我的日报' })
  answer()
  await settled()
  expect(queries()).toEqual([['all', 'Y', 'ABOVE', '冰柜'], ['my', '', 'O1', '']])
})

test('a report is shared and liked, and keeps its marks where that is refused', async () => {
  server.answers = { ...server.answers, queryByExamplePage: ok([]), update: ok(), incrFavorAmount: ok() }
  const screen = lists(MINE)
  const report: DailyReport = { id: 'D1', note: '拜访', submitDate: '2024-05-20' }
  for (const act of [screen.shareReport, screen.shareReport, screen.favor]) await act(report)
  expect(report).toMatchObject({ publicFlg: 'N', favorFlag: 'Y', favorNum: 1 })
  server.answers = { update: refused(), incrFavorAmount: refused('日报不存在') }
  await screen.shareReport(report)
  await screen.favor(report)
  expect(report).toMatchObject({ publicFlg: 'N', favorFlag: 'Y', favorNum: 1 })
  expect(said()).toEqual(['分享成功', '取消分享成功', '分享失败', '日报不存在'])
})

test('a comment without an answer stays to be sent again as the same one', async () => {
  server.answers.queryByExamplePage = ok([])
  const dailyItem = { id: 'D1' } as DailyReport
  const screen = open<DailyItem>((screen) => dailyItemController(screen, () => {}), { dailyItem, openedBy: 'bounce' })
  expect(screen.dailyItemPopover.visible).toBe(true)
  screen.togglePopover()
  screen.togglePopover(undefined, 'U1', '张伟')
  expect(screen.dailyItemPopover.visible).toBe(false)

  screen.togglePopover(undefined, 'U2', '李明')
  screen.draft.reply = ' '
  await screen.insertDaily()
  screen.draft.reply = '收到'
  await screen.insertDaily()
  expect([said(), screen.dailyItemPopover.visible, screen.draft.reply]).toEqual([['请输入回复内容', '评论失败'], true, '收到'])
  server.answers.insert = ok()
  await screen.insertDaily()
  const [first, second] = server.sentTo('insert')
  expect(second).toEqual(first)
  expect(second).toMatchObject({ noteId: 'D1', replyType: 'reply', beReplyId: 'U2', reply: '收到' })
  expect([screen.dailyItemPopover.visible, dailyItem.replayNum, server.sentTo('queryByExamplePage').length]).toEqual([false, 1, 2])
})

import { beforeEach, expect, test } from 'vitest'
import { getNowDateShort } from '@/app/helpers'
import { root, type PageData } from '@/app/state'
import { ok, open, said, server, settled } from '@/test.kit'
import { visitPlanDetailController, type VisitHeader } from './header.controller'
import { kinds, type KindName } from './kinds'
import type { Visit, VisitStatus } from './records'

const LONG_AGO = '2024-03-04'

beforeEach(() => {
  Object.assign(root, { security: 'my' })
  root.lov = { POSITION_APPROVE_TYPE: [{ type: '', val: 'POSTN_SALESMAN', name: '业务员' }, { type: '', val: 'POSTN_INSPECTOR', name: '稽核人员' }] }
  server.answers.queryById = ok({ id: 'SET', steps: [], signInTime: `${LONG_AGO} 10:00` })
  server.answers.insert = ({ id }) => ok({ id })
})

async function report(kind: KindName, status: VisitStatus, schedule: string, existing: object[] = []) {
  server.answers.queryAll = ok(existing)
  const pageData = { id: 'V1', status, schedule, setId: 'SET', acctId: 'A1' } as Visit
  const screen = open<VisitHeader & PageData<Visit>>((visit) => visitPlanDetailController(visit, kinds[kind]), { pageData })
  await settled()
  await screen.createFeedback({ id: 'FY1' })
  return screen
}

test.each<[KindName, VisitStatus, string, texts: string[], opened: boolean]>([
  ['guide', 'visitting', LONG_AGO, ['只能进行当天的费用反馈操作'], false],
  ['guide', 'visited', 'today', [], false],
  ['guide', 'visitting', 'today', [], true],
  ['audit', 'visited', LONG_AGO, [], true],
])('from a %s that is %s, planned for %s, a report on a cost is begun: %o %s', async (kind, status, day, texts, opened) => {
  const screen = await report(kind, status, day === 'today' ? getNowDateShort() : day)
  expect([said(), screen.currentItemNavigator.pages.length]).toEqual([texts, Number(opened)])
})

test('one that is there already opens on any day', async () => {
  const screen = await report('guide', 'visited', LONG_AGO, [{ id: 'F1' }])
  expect([screen.feedbackItem, screen.feedbackMode, server.sentTo('insert')]).toEqual([{ id: 'F1' }, 'map', []])
})

test.each<[KindName, position: string, sent: object]>([
  ['guide', 'POSTN_SALESMAN', { feedbackType: 'Daily', visitId: 'V1' }],
  ['guide', '稽核人员', { feedbackType: 'Audit', visitId: 'V1' }],
  ['guide', '业务主管', { feedbackType: 'Daily', visitId: 'V1' }],
  ['audit', 'POSTN_SALESMAN', { feedbackType: 'Daily', inspectId: 'V1' }],
  ['audit', '业务主管', { feedbackType: 'Audit', inspectId: 'V1' }],
])('within a %s, by a %s: %o', async (kind, position, sent) => {
  root.user.positionType = position
  await report(kind, 'visitting', getNowDateShort())
  expect(server.sentTo('insert')).toMatchObject([sent])
})

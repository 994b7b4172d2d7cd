import { beforeEach, expect, test, vi } from 'vitest'
import { getNowDateShortn } from '@/app/helpers'
import { root } from '@/app/state'
import { locate, ok, open, refused, said, server, settled } from '@/test.kit'
import { addendanceCheckController, type CheckIn } from './check.controller'
import { attendanceController, type AttendanceHome } from './home.controller'
import { addendanceLeaveNewController, type LeaveRequest } from './leave.controller'
import { workplace } from './record'
import { attendanceRecordsController, type AttendanceRecords } from './records'

const gotoMenu = vi.hoisted(() => vi.fn())
vi.mock('@/navigation/menus', () => ({ gotoMenu }))

beforeEach(() => void vi.stubGlobal('isSecureContext', false))

const HERE = { lng: 118.77, lat: 32 }
const north = (metres: number) => ({ lng: HERE.lng, lat: HERE.lat + (metres / 6370996.81) * (180 / Math.PI) })
const works = (user: object) => Object.assign(root, { baiduMapScope: 1000, user: { ...root.user, isCorvel: 'Y', orgLng: HERE.lng, orgLat: HERE.lat, ...user } })

test.each([
  ['the firm’s own people come to their organisation', { orgLng: '1', orgLat: '2', acctLng: '3', acctLat: '4', isCorvel: 'Y' }, { lng: 1, lat: 2 }],
  ['others to their account', { orgLng: '1', orgLat: '2', acctLng: '3', acctLat: '4', isCorvel: 'N' }, { lng: 3, lat: 4 }],
  ['half a place is one', { orgLng: '1', orgLat: '', isCorvel: 'Y' }, { lng: 1, lat: 0 }],
  ['without one nobody signs', { orgLng: '', orgLat: '', acctLng: '3', acctLat: '4', isCorvel: 'Y' }, undefined],
])('%s', (_what, user, place) => {
  works(user)
  expect(workplace()).toEqual(place)
  const home = open<AttendanceHome>(attendanceController)
  home.goJob('sign')
  expect([home.attendanceNavigator.pages.length, said()]).toEqual(place ? [1, []] : [0, ['请维护当前签到位置']])
})

test('a failure is told without the page that came with it', async () => {
  server.answers.getLastUpdItem = refused('维护中')
  open<AttendanceHome>(attendanceController)
  await settled()
  server.answers.getLastUpdItem = undefined
  open<AttendanceHome>(attendanceController)
  await settled()
  expect(said()).toEqual(['获取数据失败：维护中', '系统错误!'])
})

test.each([[999.9, 'Inrange', '范围内签到'], [1000.2, 'Outrange', '范围外签到'], [undefined, 'Outrange', '范围外签到']])(
  '%s metres from work is %s', async (metres, status, text) => {
    works({})
    locate(metres === undefined ? undefined : north(metres))
    server.answers.insert = refused()
    const screen = open<CheckIn>(addendanceCheckController)
    const { id } = screen.attendanceItem
    screen.attendanceItem.comments = '早会'
    await settled()
    await settled()
    expect(screen.isInArea).toBe(status)
    await screen.SignSave()
    server.answers.insert = ok()
    await screen.SignSave()
    const lost = metres === undefined ? ['定位失败，请检查网络设置'] : []
    expect(said()).toEqual([...lost, '签到失败', text])
    expect(server.sentTo('insert')).toMatchObject(
      [1, 2].map(() => ({ id, type: 'sign', status, comments: '早会', latitude: metres === undefined ? '' : north(metres).lat }))
    )
    expect(gotoMenu).toHaveBeenLastCalledWith('attendance')
  })

test('whoever does not wait for his position signs outside', async () => {
  works({})
  locate(HERE)
  server.answers.insert = ok()
  await open<CheckIn>(addendanceCheckController).SignSave()
  expect(server.sentTo('insert')).toMatchObject([{ status: 'Outrange', address: '' }])
})

test('leave is checked in order before anything is asked', async () => {
  const { attendanceLeaItem: leave, LeaveSave } = open<LeaveRequest>(addendanceLeaveNewController)
  const [today, tomorrow] = [0, 1].map(getNowDateShortn) as [string, string]
  for (const [startTime, endTime] of [[' ', ''], [today, ''], [tomorrow, today], [today, today]]) {
    Object.assign(leave, { startTime, endTime })
    await LeaveSave()
  }
  expect(said()).toEqual(['请选择开始时间', '请选择结束时间', '请假结束时间不能早于开始时间', '请假开始时间不能为当天以及之前的时间'])
  expect(server.sent).toEqual([])
})

test('leave is sent only without a conflict, and again under its id', async () => {
  const screen = open<LeaveRequest>(addendanceLeaveNewController)
  const { id, startTime, endTime } = screen.attendanceLeaItem
  for (const answer of [undefined, refused('忙'), ok(null, { total: 1 })]) {
    server.answers.countTimeConflict = answer
    await screen.LeaveSave()
  }
  expect(server.sentTo('leaveInsert')).toEqual([])
  server.answers.countTimeConflict = ok()
  for (const answer of [undefined, refused('已满'), ok()]) {
    server.answers.leaveInsert = answer
    await screen.LeaveSave()
  }
  const failed = '查询请假时间是否存在冲突出错'
  expect(said()).toEqual([
    failed, failed, '申请时间段存在冲突', '提交失败，请重新提交或联系管理员', '提交失败:已满', '提交成功,请在申请历史查看审批状态',
  ])
  expect(server.sentTo('leaveInsert').map((sent) => sent.id)).toEqual([id, id, id])
  // Once it was sent, it must not be in conflict with itself.
  expect(server.sentTo('countTimeConflict').slice(3)).toEqual([{ startTime, endTime }, { startTime, endTime, id }, { startTime, endTime, id }])
})

test('the records name the views of the menu item after themselves', () => {
  const view = (securityMode: string) => ({ name: '考勤', securityMode, orderNum: 1 })
  root.currentMenu = { name: '考勤', securityMenuList: [view('subOrg'), view('my'), view('all')] } as never
  server.answers.queryByExamplePage = ok([])
  const screen = open<AttendanceRecords>((screen) => attendanceRecordsController(screen, 'leave'))
  expect(screen.CURRENT_TOP_SHOW.map(({ value }) => value)).toEqual(['我组织及下级组织的请假', '我的请假', '所有的请假'])
  expect([screen.currentvalue, server.sentTo('queryByExamplePage')]).toMatchObject(['我组织及下级组织的请假', [{ type: 'leave', security: 'subOrg', searchText: '' }]])
})

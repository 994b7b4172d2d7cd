import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { emit } from '@/app/events'
import { root, type PageData } from '@/app/state'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { kinds } from '../kinds'
import type { OpenVisit, VisitAssist, VisitStatus } from '../records'
import { assistVisitDetailController, type CoachingDetail } from './detail.controller'
import { assistVisitListController, type CoachingList } from './list.controller'
import { assistEmpPickController, PEOPLE_SEARCH, type People, type Person } from './people.controller'
import { roles, type RoleName } from './roles'
import { assistVisitRecordListController, type CoachedVisits } from './visits.controller'

const gotoMenu = vi.hoisted(() => vi.fn())
vi.mock('@/navigation/menus', async (load) => ({ ...(await load<object>()), gotoMenu }))

const header = (fields: Partial<VisitAssist> = {}): VisitAssist => ({
  id: 'C1', status: 'notVisit', visitType: 'Assistance', schedule: '2024-03-05', assistedId: 'K1',
  assisterId: 'U2', assisterName: '孙丽', assisterPostnId: 'P2', assisterPostnName: '业务代表', assisterOrgId: 'O2', assisterOrgName: '城区组', ...fields,
})
const person = (number: number, fields = {}): Person => ({
  id: `U${number}`, name: `人${number}`, postnId: `P${number}`, postnName: '业务代表', orgId: 'O2', orgName: '城区组', ...fields,
})

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 10), toFake: ['Date'] })
  Object.assign(root.user, { postn_name: '主管' })
  root.currentMenu = { name: '协访', securityMenuList: [] } as never
  Object.assign(server.answers, {
    queryByExamplePage: ok([header()]), countTimeConflict: ok(null, { total: 0 }), queryAll: ok([]), queryAllParticipants: ok([]),
    insert: ok(), insertMessage: ok(), batchInsertParticipants: ok(), deleteParticipants: ok(),
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

async function openList(role: RoleName = 'coach') {
  const list = open<CoachingList>((screen) => assistVisitListController(screen, roles[role]))
  await settled()
  return list
}

describe('the lists of coachings', () => {
  test.each<[RoleName, object]>([
    ['coach', { security: 'my' }],
    ['coached', { security: '', assisterPostnId: 'P1' }],
    ['participant', { security: '', filterType: 'participants', postnId: 'P1' }],
  ])('%s', async (role, own) => {
    await openList(role)
    const common = { currentDate: '2024-03-05', status: 'notVisit', visitType: 'Assistance', searchText: '', currentCount: 0, totalFlag: false }
    expect(server.sentTo('queryByExamplePage')).toEqual([{ ...common, ...own }])
  })

  test('the visits of a coaching are those of the day listed, and no tab leaves anything to the next', async () => {
    const list = await openList()
    list.calendar.filterTaskByDay(new Date(2024, 2, 7))
    list.gotoAssistVisitList(header())
    server.sent.length = 0
    const visits = open<CoachedVisits & PageData<VisitAssist> & CoachingList>(assistVisitRecordListController, { pageData: header() }, list)
    visits.changeAssistStatus(2)
    visits.changeAssistStatus(0)
    const common = { currentDate: '2024-03-07', visitType: 'Visit', postnId: 'P2', assistId: 'C1', currentCount: 0, totalFlag: false }
    const first = { ...common, status: 'notVisitFailed', sortType: 'notVisit', isAssistFlag: '' }
    expect(server.sentTo('queryByExamplePage')).toEqual([first, { ...common, status: '', sortType: 'visit', isAssistFlag: 'Y' }, first])
  })

  test('a visit leaves its tab when the coach goes on with it, and stays where it belongs', async () => {
    const list = await openList()
    list.gotoAssistVisitList(header())
    server.answers.queryByExamplePage = ok([{ id: 'V1' }, { id: 'V2' }])
    const visits = open<CoachedVisits & PageData<VisitAssist> & CoachingList>(assistVisitRecordListController, { pageData: header() }, list)
    await settled()
    const shown = async (status: VisitStatus) => {
      kinds.coaching.move({ visitData: visits.assistVisitPageInfo.list[0]! } as OpenVisit, status)
      await settled()
      return visits.assistVisitPageInfo.list.map(({ id }) => id)
    }
    expect(await shown('visitting')).toEqual(['V2'])
    visits.changeAssistStatus(1)
    await settled()
    expect(await shown('visitFail')).toEqual(['V1', 'V2'])
    expect(await shown('visited')).toEqual(['V2'])
  })

  test('leave that can not be asked for is said, and blocks nothing', async () => {
    server.answers.countTimeConflict = refused('忙')
    const list = await openList()
    expect(said()).toEqual(['查找当前时间是否请假出现系统错误:忙'])
    list.createAssist()
    expect(list.assistVisitListNavigator.pages).toMatchObject([{ path: 'html/assistVisit/assist.visit.detail' }])
  })
})

type Detail = CoachingDetail & CoachingList

async function openDetail(coaching?: VisitAssist) {
  const list = await openList()
  if (coaching) list.gotoAssistDetail(coaching)
  else list.createAssist()
  const detail = open<Detail>(assistVisitDetailController, {}, list)
  await settled()
  server.sent.length = 0
  return detail
}

async function openPeople(detail: Detail, people: Person[]) {
  server.answers.queryPickerEmpList = ok(people)
  const picker = open<People & Detail>(assistEmpPickController, {}, detail)
  await settled()
  return picker
}

describe('a new coaching', () => {
  async function assembled(people = [3]) {
    const detail = await openDetail()
    detail.addAssist()
    const coached = await openPeople(detail, [person(2)])
    coached.choose(coached.rows()[0]!)
    await coached.confirmAssistEmp()
    coached.close()
    detail.addParticipanter()
    const others = await openPeople(detail, people.map((number) => person(number)))
    others.rows().forEach(others.choose)
    await others.confirmAssistEmp()
    others.close()
    return detail
  }

  test('is sent whole, and its people are told', async () => {
    const detail = await assembled()
    expect(server.sent.map(([path]) => path)).toEqual(['queryPickerEmpList', 'queryPickerEmpList'])
    expect(detail.assistVisitDetailNavigator.pages).toEqual([])
    await detail.submitData()
    const { id, assistedId } = detail.assistVisitDetail
    expect(id).not.toBe(assistedId)
    expect(server.sentTo('insert')).toMatchObject([{ id, assistedId, assisterId: 'U2', assisterOrgName: '城区组', visitDec: '临时协访', schedule: '2024-03-05' }])
    expect(server.sentTo('insertMessage')).toEqual([[{ type: 'push', pushNote: '您将于2024-03-05被主管张伟协访', login: 'U2' }]])
    expect(server.sentTo('batchInsertParticipants')).toMatchObject([[
      { assistedId, participantsId: 'U3', postnId: 'P3', pushType: 'push', dataOperationType: 'new', pushNote: '您将于2024-03-05参与主管张伟协访业务代表人2' },
    ]])
    expect([said(), gotoMenu.mock.calls]).toEqual([['新建临时协访成功'], [['assistVisit']]])
  })

  test('that is stored without its participants is not stored a second time', async () => {
    server.answers.batchInsertParticipants = refused()
    const detail = await assembled()
    await detail.submitData()
    expect([said(), gotoMenu.mock.calls, detail.isStored]).toEqual([['保存参与人失败'], [], true])
    server.answers.batchInsertParticipants = ok()
    await detail.submitData()
    const [first, second] = server.sentTo('batchInsertParticipants')
    expect(second).toEqual(first)
    expect([server.sentTo('insert').length, server.sentTo('insertMessage').length, gotoMenu.mock.calls.length]).toEqual([1, 1, 1])
  })

  test('that is refused stays as it was; without participants there is nothing more to wait for', async () => {
    server.answers.insert = refused()
    const detail = await openDetail()
    await detail.submitData()
    expect([said(), server.sent.map(([path]) => path)]).toEqual([['新建临时协访失败'], ['insert']])
    server.answers.insert = ok()
    delete server.answers.insertMessage
    await detail.submitData()
    await settled()
    expect([server.sentTo('batchInsertParticipants'), said().slice(1)]).toEqual([[], ['新建临时协访成功', '系统错误！']])
    expect(server.sentTo('insert')[1]).toEqual(server.sentTo('insert')[0])
  })

  test('takes no participants before its coached person, whose choice a second tap takes back', async () => {
    const detail = await openDetail()
    detail.addParticipanter()
    expect([said(), detail.assistVisitDetailNavigator.pages]).toEqual([['请先添加被协访人'], []])
    detail.addAssist()
    const picker = await openPeople(detail, [person(2)])
    const [row] = picker.rows()
    picker.choose(row!)
    expect(picker.isChosen(row!)).toBe(true)
    picker.choose(row!)
    await picker.confirmAssistEmp()
    expect(said().at(-1)).toBe('请选择被协访人')
    expect(detail.assistVisitDetail).toMatchObject({
      assisterId: '', assisterName: '', assisterPostnId: '', assisterPostnName: '', assisterOrgId: '', assisterOrgName: '',
    })
  })

  test('loses a participant without a word to the server', async () => {
    const detail = await assembled([3, 4])
    server.sent.length = 0
    await detail.deleteOneParticipants(detail.participantsList[0]!)
    expect([detail.participantsList, server.sent]).toMatchObject([[{ participantsId: 'U4' }], []])
  })
})

describe('an existing coaching', () => {
  test('changes its participants at once, and only when the server agrees', async () => {
    const detail = await openDetail(header())
    detail.addParticipanter()
    const picker = await openPeople(detail, [person(3)])
    await picker.confirmAssistEmp()
    picker.choose(picker.rows()[0]!)
    delete server.answers.batchInsertParticipants
    await picker.confirmAssistEmp()
    expect([said(), detail.participantsList, detail.assistVisitDetailNavigator.pages.length]).toEqual([['请至少选择一条数据', '保存参与人失败'], [], 1])
    server.answers.batchInsertParticipants = ok()
    await picker.confirmAssistEmp()
    const [lost, saved] = server.sentTo('batchInsertParticipants') as unknown as object[][]
    expect(saved).toEqual(lost)
    expect(saved![0]).not.toHaveProperty('dataOperationType')
    expect(detail.assistVisitDetailNavigator.pages).toEqual([])

    const [row] = detail.participantsList
    server.answers.deleteParticipants = refused()
    await detail.deleteOneParticipants(row!)
    delete server.answers.deleteParticipants
    await detail.deleteOneParticipants(row!)
    expect([said().slice(2), detail.participantsList.length]).toEqual([['删除失败', '系统错误，删除失败'], 1])
    server.answers.deleteParticipants = ok()
    await detail.deleteOneParticipants(row!)
    expect(server.sentTo('deleteParticipants').at(-1)).toEqual({
      id: row!.id, pushType: 'push', participantsId: 'U3', pushNote: '您参与的主管张伟在2024-03-05协助业务代表孙丽的日程已被取消',
    })
    expect(detail.participantsList).toEqual([])
  })

  test('of another day, or of the team, can only be looked at', async () => {
    const today = await openDetail(header())
    const yesterday = await openDetail(header({ schedule: '2024-03-04' }))
    const team = { name: '下属', securityMode: 'subOrg', orderNum: 1 }
    root.currentMenu = { name: '协访', securityMenuList: [team] } as never
    const others = await openDetail(header())
    expect([today, yesterday, others].map(({ canChange }) => canChange)).toEqual([true, false, false])
  })
})

test('people are offered without the user, those he coaches today and those who take part; a search keeps the filters', async () => {
  server.answers.queryAll = ok([header({ assisterId: 'U5' })])
  server.answers.queryAllParticipants = ok([{ id: 'A', participantsId: 'U3' }])
  const detail = await openDetail(header())
  detail.addParticipanter()
  const sized = [1, 3, 5].map((number) => person(number, { pageSize: 3 }))
  const picker = await openPeople(detail, sized)
  expect([picker.rows(), picker.footer().endMessage]).toEqual([[], '0 of 0, 点击加载更多...'])
  server.answers.queryPickerEmpList = ok([person(6, { pageSize: 3 })])
  picker.searchMore()
  await settled()
  expect([picker.rows().map(({ id }) => id), picker.footer().endMessage]).toEqual([['U6'], '1 of 1, 已经加载完毕'])
  emit('runsearch', { model: PEOPLE_SEARCH, searchText: '丽' })
  const common = { orgId: 'O1', filterType: 'notOneEmp', postnId: 'P2', totalFlag: false }
  expect(server.sentTo('queryPickerEmpList')).toEqual([
    { ...common, currentCount: 0 }, { ...common, currentCount: 3 }, { ...common, currentCount: 0, searchText: '丽' },
  ])
})

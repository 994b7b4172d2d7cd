import { expect, test, vi } from 'vitest'
import { createStack } from '@/app/stack'
import { ROOT } from '@/app/config'
import { moduleFormController, type ModuleForm } from '@/records/module'
import { ok, open, refused, said, server } from '@/test.kit'
import { createNewCalendar } from './calendar'
import { partnerPlans, plans, type WorkPlan } from './plans'

const addCalendarEvent = vi.hoisted(() => vi.fn().mockResolvedValue(undefined))
vi.mock('@/platform/calendarEvents', () => ({ addCalendarEvent }))

const opened = (module = plans, more: Partial<WorkPlan> = {}) => {
  const stack = createStack()
  stack.pushPage(module.page)
  const form = open<ModuleForm<WorkPlan>>((form) => moduleFormController(form, module, stack.pages.at(-1)))
  Object.assign(form.record, more)
  return form
}

test('a partner names the customer before all else', () => {
  const form = opened(partnerPlans)
  expect(form.record).toMatchObject({ status: '未开始', periodType: '周计划', emp: '张伟', postnId: 'P1', orgId: 'O1' })
  const answers: Partial<WorkPlan>[] = [{}, { accnt: '紫峰' }, { type: '会议', isWarm: 'Y' }, { dec: '总结' }]
  for (const more of answers) {
    Object.assign(form.record, more)
    form.saves().run()
  }
  expect(said()).toEqual(['请填写客户!', '请选择计划类型!', '请填写计划工作内容!', '请选择提醒时间!'])
  expect(server.sent).toEqual([])
})

test('the phone is told of a new plan once the server has it, and of no other', async () => {
  const plan = { type: '会议', dec: '总结', isWarm: 'Y', warmDt: '2030-03-05 08:30' } as const
  const form = opened(plans, plan)
  server.answers.upsert = refused('忙')
  await form.saves().run()
  expect(addCalendarEvent).not.toHaveBeenCalled()
  server.answers.upsert = ok()
  await form.saves().run()
  expect(addCalendarEvent).toHaveBeenCalledOnce()
  expect(addCalendarEvent).toHaveBeenCalledWith(
    expect.objectContaining({ title: '您的工作计划<总结>需要完成.', notes: '', start: new Date(2030, 2, 5, 8, 30), end: new Date(2030, 2, 5, 9, 30) })
  )

  await opened(plans, plan).saves().run()
  expect(addCalendarEvent).toHaveBeenCalledTimes(2)
  const old = opened(plans, plan)
  old.isNew = false
  await old.saves().run()
  ROOT.CLIENT_TYPE = 'web'
  await opened(plans, plan).saves().run()
  expect(addCalendarEvent).toHaveBeenCalledTimes(2)
  expect(said()).toEqual(['保存失败:忙', ...Array.from({ length: 4 }, () => '保存成功!')])
})

test('the calendar runs over the turn of the year, in weeks from Monday on', () => {
  const months = createNewCalendar(new Date(2027, 10, 30))
  const shape = months.map(({ year, month, dayList }) => [year, month, dayList.findIndex(({ day }) => day === 1), dayList.filter(({ day }) => day).length])
  expect(shape).toEqual([[2027, 11, 0, 30], [2027, 12, 2, 31], [2028, 1, 5, 31], [2028, 2, 1, 29], [2028, 3, 2, 31], [2028, 4, 5, 30], [2028, 5, 0, 31]])
  expect(months[4]!.dayList.slice(1, 4)).toEqual([{ s: '', day: '' }, { s: '3.1', day: 1, td: false }, { s: '2', day: 2, td: false }])
  expect(months.flatMap(({ dayList }) => dayList.filter(({ td }) => td))).toEqual([{ s: '30', day: 30, td: true }])
})

/*
 * Tests the follow-up writer from opening to saving: what is sent, who is told, what the calendar
 * gets and where the cursor goes. The helper write prepares root through writeFlowUp and then
 * opens the controller, which takes its model, navigator and callback from there. Mentioned people
 * are handed over through root.noticePersons.
 */
import { expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { PersonRow } from '@/pickers/rows'
import type { Phone } from '@/platform/phone'
import { writeFlowUp } from '@/services/flowUp'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { followUpWriterController, type FollowUpWriter } from './writer.controller'

/**
 * The id follows from the name, 王芳 becoming U-王芳, so the expected logins can be read off the text.
 */
const people = (...names: string[]) => names.map((fatName) => ({ id: `U-${fatName}`, fatName }) as PersonRow)

function write(description: string, mentioned?: PersonRow[]) {
  const stack = createStack()
  const told: string[] = []
  // Has to come before the controller, which reads root.flowUpModel at once and then clears it.
  writeFlowUp(stack, { titleName: '客户', titleVal: '金陵中学', accntId: 'A1' }, () => told.push('saved'))
  const screen = open<FollowUpWriter>(followUpWriterController)
  screen.flowUp.description = description
  // Set after opening, because the controller empties noticePersons when it starts.
  root.noticePersons = mentioned
  return { stack, told, screen }
}

test('a follow-up is stored, its record hears of it, and the phone reminds of it', async () => {
  const events: { title: string; notes: string }[] = []
  vi.stubGlobal('phone', { addCalendarEvent: async (event) => void events.push(event) } satisfies Partial<Phone>)
  Object.assign(server.answers, { insert: ok() })
  const { stack, told, screen } = write('周五送样品')
  await screen.saveFlowUp()
  expect(server.sentTo('insert')).toMatchObject([{ accntId: 'A1', description: '周五送样品', isWarm: 'Y', empId: 'U1', dataOperationType: 'new' }])
  // The empty stack shows that the writer's page was popped, after which the callback ran.
  expect([told, stack.pages, said()]).toEqual([['saved'], [], ['保存成功!']])
  expect(events).toMatchObject([{ title: '您的客户<金陵中学>需要您跟进.', notes: '周五送样品' }])
})

test('without a text nothing is sent, and a refused one stays', async () => {
  const { stack, told, screen } = write('')
  await screen.saveFlowUp()
  screen.flowUp.description = '再约'
  server.answers.insert = refused('客户已关闭')
  await screen.saveFlowUp()
  // Without an answer the request fails altogether, which gives another message than a refusal.
  server.answers.insert = undefined
  await screen.saveFlowUp()
  expect([said(), told, stack.pages.length]).toEqual([['请填写跟进内容！', '保存失败：客户已关闭', '系统错误!'], [], 1])
  // The id is drawn once when the writer opens, so the refused attempt and the failed one carry
  // the same. The attempt without text sent nothing.
  expect(new Set(server.sentTo('insert').map(({ id }) => id)).size).toBe(1)
})

// As the last column, undefined means that no notice is sent at all, while [] stands for a notice
// that names nobody. Whoever is written twice is listed twice. Where the number behind a name is
// missing or broken, the name itself decides, and 王芳菲 must not count as 王芳.
test.each([
  ['nobody mentioned', '周五送样品', people('王芳'), undefined],
  ['nobody chosen', '@王芳 请看', undefined, undefined],
  ['nobody ticked', '@王芳 请看', [], undefined],
  ['all chosen ones taken out', '@李明 请看', people('王芳'), []],
  ['mentioned twice', '@王芳(U-王芳) 和 @王芳(U-王芳) ', people('王芳'), ['U-王芳', 'U-王芳']],
  ['a name that begins like another', '@王芳菲(U-王芳菲) ', people('王芳', '王芳菲'), ['U-王芳菲']],
  ['numbers taken out', '@王芳菲 和 @王芳（经理）请看', people('王芳', '王芳菲'), ['U-王芳菲', 'U-王芳']],
  ['a broken number', '@王芳(U-王芳) @王芳菲(U-) ', people('王芳', '王芳菲'), ['U-王芳', 'U-王芳菲']],
])('who hears of a text with %s', async (_case, text, chosen, told) => {
  // The follow-up itself is refused here, yet the notices go out: saveFlowUp tells the people
  // before it sends the insert.
  Object.assign(server.answers, { insert: refused(), insertMessage: ok(), insertCrmMsg: ok() })
  await write(text, chosen).screen.saveFlowUp()
  await settled()
  const [notices] = server.sentTo('insertMessage') as unknown as [{ login: string; pushNote: string }[]?]
  expect(notices?.map(({ login }) => login)).toEqual(told)
  if (told?.length) expect(notices![0]!.pushNote).toBe(`[张伟@了你:]${text}`)
  // There is one message for the whole text, however many people are told, and also when the list
  // of them is empty.
  expect(server.sentTo('insertCrmMsg')).toEqual(told ? [{ msgContent: text, msgType: '消息', msgTitle: '@消息' }] : [])
})

test('who was mentioned in a follow-up that was given up hears nothing of the next one', () => {
  // Stands for people left over from an earlier writer, so it has to be set before the next one
  // opens.
  root.noticePersons = people('王芳')
  writeFlowUp(createStack(), { titleName: '客户', titleVal: '金陵中学', accntId: 'A1' })
  open<FollowUpWriter>(followUpWriterController)
  expect(root.noticePersons).toBeUndefined()
})

test('an at sign asks whom to mention, but not when it comes back by deleting', () => {
  ROOT.CLIENT_TYPE = 'web'
  const { screen } = write('')
  const field = Object.assign(document.createElement('textarea'), { value: '请@' })
  // The cursor stands behind the sign, so the character tested is value[1], the '@'.
  field.selectionStart = 2
  // With isAdded false the same text and cursor open nothing.
  screen.typed(field, false)
  expect(screen.flowUpsNavigator.pages).toEqual([])
  screen.typed(field, true)
  expect([root.curPosition, screen.flowUp.description, screen.flowUpsNavigator.pages.length]).toEqual([2, '请@', 1])
})

test('behind those who were mentioned the user goes on writing', async () => {
  const { screen } = write('')
  const field = Object.assign(document.createElement('textarea'), { value: '请@看' })
  field.selectionStart = 2
  screen.typed(field, true)
  // Before the choice the text had 3 characters with the cursor at 2; now it has 10. The cursor
  // goes to 2 + 10 - 3 = 9, right before 看.
  field.value = screen.flowUp.description = '请 @王芳(1) 看'
  screen.resumed(field)
  // The cursor is set only after nextTick, so the test has to wait.
  await settled()
  expect(field.value.slice(field.selectionStart)).toBe('看')
})

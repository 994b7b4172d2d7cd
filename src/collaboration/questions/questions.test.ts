import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { addQuestionController, type Creation } from './create.controller'
import { questionSurveyController, type Questionnaires } from './list.controller'
import type { Questionnaire } from './questionnaire'

const ROW = { id: 'Q1', questionName: '配送', participateFlag: 'Y' } as Questionnaire
const options = ['早上', '下午'].map((text, at) => ({ id: `O${at + 1}`, optionName: `(${'AB'[at]}) ${text}` }))
const QUESTIONS = [
  { id: 'I1', questionId: 'Q1', itemType: 'Radio', optionList: options },
  { id: 'I2', questionId: 'Q1', itemType: '单选', optionList: options },
  { id: 'I3', questionId: 'Q1', itemType: 'Multiselect', optionList: options },
  { id: 'I4', questionId: 'Q1', itemType: 'Answer' },
]

test('earlier answers, told by id or by name, are filled in and sent again by name', async () => {
  server.answers = { ...server.answers, queryByExamplePage: ok([]), queryQuestionListOne: ok({ itemList: QUESTIONS }), answerInsert: refused('已截止') }
  server.answers.queryUserQuestion = ok({ list: [
    { questionItemId: 'I1', singleSelectId: 'O2' },
    { questionItemId: 'I2', singleSelectName: '(A) 早上' },
    { questionItemId: 'I3', list: [{ answerSelectId: 'O1' }, { answerSelectName: '(B) 下午' }] },
    { questionItemId: 'I4', singleAnswer: '准时' },
  ] })
  const screen = open<Questionnaires>(questionSurveyController)
  await screen.gotoQuestionSurveyItem(ROW)
  await screen.toAnswer(screen.questionSurveyNavigator)
  await screen.saveAnswer()
  expect(screen.questionSurveyNavigator.pages).toHaveLength(2)
  expect(server.sentTo('answerInsert')).toMatchObject([{ empId: 'U1', questionId: 'Q1', list: [
    { questionItemId: 'I1', answerType: 'Radio', singleSelectName: '(B) 下午' },
    { singleSelectName: '(A) 早上' },
    { list: [{ answerSelectId: 'O1' }, { answerSelectId: 'O2' }] },
    { answerType: 'Answer', singleAnswer: '准时' },
  ] }])
  server.answers.queryUserQuestion = refused()
  await screen.gotoQuestionSurveyItem(ROW)
  expect([said(), screen.questionSurveyNavigator.pages.length]).toEqual([['创建失败:已截止', '请求异常！'], 2])
})

test('in the results view a search still lists all types', async () => {
  server.answers.queryByExamplePage = ok([])
  const screen = open<Questionnaires>(questionSurveyController)
  screen.initQuestion('report')
  emit('runsearch', { model: 'questionList', searchText: '配送' })
  await settled()
  expect(server.sentTo('queryByExamplePage').map(({ questionType, searchText }) => [questionType, searchText])).toEqual([['问卷', ''], ['全部', ''], ['全部', '配送']])
})

test('a questionnaire is checked step by step, and a failed save sends the last question once', async () => {
  server.answers.queryByExamplePage = ok([])
  const list = open<Questionnaires>(questionSurveyController)
  list.newItemPage(list.questionSurveyNavigator)
  const screen = open<Creation>(addQuestionController, {}, list)
  const { questionnaire, question, option } = screen
  screen.questionNext()
  await screen.save()
  Object.assign(questionnaire, { questionName: '周会', questionInfo: '选一天' })
  screen.questionNext()
  question.itemName = ' '
  screen.itemNext()
  screen.addOption()
  for (option.text of ['周一', '周五']) screen.addOption()
  screen.itemNext()
  question.itemName = '哪一天？'
  screen.itemNext()
  // Typed, and not added by its button.
  option.text = '上午'
  question.itemName = '几点？'
  expect(said()).toEqual(['请输入标题和说明！', '请完善该题目！', '请完善该题目的选项！', '请填写选项！', '请完善该题目！'])

  await screen.save()
  server.answers.insert = ok()
  await screen.save()
  const [first, second] = server.sentTo('insert')
  expect(second).toEqual(first)
  expect(second).toMatchObject({ questionType: '问卷', itemList: [
    { itemName: '哪一天？', itemType: '单选', optionList: [{ optionName: '(A) 周一' }, { optionName: '(B) 周五' }] },
    { itemName: '几点？', optionList: [{ optionName: '(A) 上午' }] },
  ] })
  expect([list.questionSurveyNavigator.pages.length, said().slice(-2)]).toEqual([0, ['系统错误!', '创建成功']])
})

/*
 * Stores questionnaires and one answer sheet per person and questionnaire, and counts the answers
 * for reports. Saving a questionnaire numbers its questions; answers refer to those ids, and
 * `countAnswers` matches the two again. On an answer row `questionId` holds the id of the whole
 * questionnaire, while `questionItemId` in its list names the single question.
 */
import { isBlank, recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import type { Row, Store } from '../../store.ts'

/**
 * EMP-01 answering Q7 gets `Q7-EMP-01`. Since the id is fixed, a second answer replaces the first,
 * and a lookup needs no search.
 */
const answerId = (questionId: unknown, userId: string) => `${String(questionId)}-${userId}`
const found = ({ store, params }: Call) => store.get('questionnaire', params.id) ?? refuse('问卷不存在')

/** What one person has answered to a question, as texts; several where he could tick several. */
function answersTo(questionId: string, answer: Row): string[] {
  // No entry for the question gives an empty list, so people who skipped it add nothing to the
  // counts.
  const entry = recordsIn(answer.list).find(({ questionItemId }) => questionItemId === questionId)
  const texts = [entry?.singleSelectName, entry?.singleAnswer, ...recordsIn(entry?.list).map(({ answerSelectName }) => answerSelectName)]
  return texts.filter((text) => !isBlank(text)).map(String)
}

/** How often each answer was given: the options in their order, then what was written. */
function countAnswers(store: Store, { id: questionnaireId }: Row, question: Row): object {
  const given = store
    .list('questionnaireAnswer')
    .filter((answer) => answer.questionId === questionnaireId)
    .flatMap((answer) => answersTo(question.id, answer))
  const options = recordsIn(question.optionList).map(({ optionName }) => String(optionName))
  // The set keeps the order of insertion. Options A and B with the answers B, C, B give A, B, C
  // with 0, 2 and 1; A is then dropped, leaving B 2 and C 1.
  const ansList = [...new Set([...options, ...given])]
    .map((itemType) => ({ itemType, itemcount: given.filter((text) => text === itemType).length }))
    .filter(({ itemcount }) => itemcount)
  return { ...question, ansList }
}

/** Questionnaires, votes and quizzes, what was answered to them, and what came of it. */
export const questions: Family = (api) => {
  api.list('/mobile/question/queryByExamplePage', {
    kind: 'questionnaire',
    filters: { questionType: (row, type) => type === '全部' || row.questionType === type },
    search: ['questionName', 'questionInfo'],
    sort: '-created',
    // Lists go without the questions; the flag tells whether the user who asks has answered.
    map: ({ itemList: _, ...row }, { store, user }) => ({
      ...row, participateFlag: store.get('questionnaireAnswer', answerId(row.id, user.id)) ? 'Y' : 'N',
    }),
  })
  api.get('/mobile/question/queryQuestionListOne', found)
  api.get('/mobile/question/queryQuestionListReportOne', (call) => {
    const row = found(call)
    return [{ ...row, itemList: recordsIn(row.itemList).map((question) => countAnswers(call.store, row, question)) }]
  })
  api.get('/mobile/question/queryUserQuestion', ({ store, user, params }) =>
    store.get('questionnaireAnswer', answerId(params.questionId, user.id)) ?? refuse('您还没有参与'))

  api.save('/mobile/question/insert', {
    kind: 'questionnaire',
    check(row) {
      if (isBlank(row.questionName) || isBlank(row.questionInfo)) refuse('标题和说明不能为空')
      row.itemList = recordsIn(row.itemList).map((question, at) => {
        // The second question of Q7 becomes `Q7-2` and its third option `Q7-2-3`, whatever ids the
        // client sent.
        const id = `${row.id}-${at + 1}`
        const optionList = recordsIn(question.optionList).map((option, number) => ({ ...option, id: `${id}-${number + 1}` }))
        return { ...question, id, questionId: row.id, optionList }
      })
      if (!recordsIn(row.itemList).length) refuse('请至少添加一个题目')
    },
  })
  // Whoever answers again takes back what he answered before.
  api.post('/mobile/question/answerInsert', ({ store, user, clock, body }) => {
    const questionnaire = store.get('questionnaire', body.questionId) ?? refuse('问卷不存在')
    const asked = new Set(recordsIn(questionnaire.itemList).map(({ id }) => id))
    const list = recordsIn(body.list)
    // One unknown question refuses the whole sheet, so nothing is stored in part.
    if (list.some(({ questionItemId }) => !asked.has(String(questionItemId)))) refuse('题目不存在')
    store.put('questionnaireAnswer', {
      id: answerId(questionnaire.id, user.id), questionId: questionnaire.id, empId: user.id, empName: user.name, answerDt: clock.text(), list,
    })
  })
}

import { showAlert } from '@/app/alert'
import { getNowDateLong } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { runAction } from '@/services/action'
import { pageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import { shareMess } from '@/services/share'
import { entryOf, recall, type Answer, type Question, type Questionnaire, type QuestionnaireType } from './questionnaire'

/** The questionnaires of a type, or the results of all. */
export type View = QuestionnaireType | 'report'

export interface Questionnaires extends ListScreen {
  questionType: View
  questionPageInfo: PageInfo<Questionnaire>
  /** The open one, and what the user answered to it before. */
  questionSurveyItem: Questionnaire
  answerAlreadyFlag: boolean
  userAnswerItem: Answer
  /** The questions that he is answering. */
  answerItem: Question[]
  questionSurveyNavigator: PageStack
  initQuestion(view: View): void
  gotoQuestionSurveyItem(row: Questionnaire): Promise<void>
  share(): void
  /** Opens the questions on the page's own stack. */
  toAnswer(stack: PageStack): Promise<void>
  saveAnswer(): Promise<void>
}

const FAILED = '请求异常！'
const told = (reason: string) => reason || FAILED

export function questionSurveyController(screen: Questionnaires): void {
  const stack = createStack()
  const show = (item: Questionnaire, page: 'questionSurveyItem' | 'answerReadOnly') => {
    screen.questionSurveyItem = item
    stack.pushPage(`html/questionSurvey/${page}`)
  }
  Object.assign(screen, {
    questionSurveyNavigator: stack,
    questionPageInfo: pageInfo<Questionnaire>('/mobile/question/queryByExamplePage'),
    initQuestion(view) {
      screen.questionType = view
      screen.questionPageInfo.params.questionType = view === 'report' ? '全部' : view
      screen.initData()
    },
    async gotoQuestionSurveyItem(row) {
      const { id, participateFlag } = row
      if (screen.questionType === 'report') {
        const reply = await runQuery<Questionnaire[]>({ path: '/mobile/question/queryQuestionListReportOne', params: { id }, refused: told, failed: FAILED })
        if (reply?.result[0]) show(reply.result[0], 'answerReadOnly')
        return
      }
      screen.answerAlreadyFlag = participateFlag === 'Y'
      if (screen.answerAlreadyFlag) {
        const reply = await runQuery<Answer>({
          path: '/mobile/question/queryUserQuestion', params: { empId: root.user.id, questionId: id }, refused: () => FAILED, failed: FAILED,
        })
        if (!reply) return
        screen.userAnswerItem = reply.result
      }
      show(row, 'questionSurveyItem')
    },
    share() {
      const { id, questionName, questionInfo } = screen.questionSurveyItem
      shareMess(id, questionName, questionInfo ?? '')
    },
    async toAnswer(itemStack) {
      const { id } = screen.questionSurveyItem
      const reply = await runQuery<Questionnaire>({ path: '/mobile/question/queryQuestionListOne', params: { id }, refused: told, failed: FAILED })
      if (!reply) return
      screen.answerItem = reply.result.itemList ?? []
      if (screen.answerAlreadyFlag) recall(screen.answerItem, screen.userAnswerItem)
      itemStack.pushPage('html/questionSurvey/answer')
    },
    async saveAnswer() {
      const { answerItem } = screen
      if (!answerItem.length) return showAlert('没有找到数据！')
      const { id: empId, name: empName } = root.user
      const body = { empId, answerDt: getNowDateLong(), empName, questionId: answerItem[0]!.questionId, list: answerItem.map(entryOf) }
      if (!(await runAction({ path: '/mobile/question/answerInsert', about: answerItem, body, refused: '创建失败:', failed: '系统错误!' }))) return
      screen.initQuestion(screen.questionType)
      stack.popPage()
      showAlert('感谢你的参与！')
    },
  } satisfies Partial<Questionnaires>)
  BasicListController(screen, {
    currentDataVar: 'questionPageInfo', currentItemDataVar: 'questionSurveyItem', currentsearchModel: 'questionList', title: '问卷',
    ItemPagePath: 'html/questionSurvey/questionSurveyItem', newItemPath: 'html/questionSurvey/createQuestionSurvey',
  })
  screen.initQuestion('问卷')
}

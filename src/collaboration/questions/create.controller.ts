import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { BasicController, onViewChosen, type BasicScreen } from '@/lists/basic'
import { showHeaderTab } from '@/lists/popovers'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import type { Questionnaires } from './list.controller'
import { TYPES, type Kind, type Questionnaire } from './questionnaire'

interface NewQuestion {
  itemName: string
  itemType: Kind
  optionList: { optionName: string }[]
}

export interface Creation extends BasicScreen, Pick<Questionnaires, 'questionSurveyNavigator' | 'initData'> {
  /** The type lies in `currentvalue` until the user goes on. */
  questionnaire: Pick<Questionnaire, 'id' | 'questionName' | 'questionInfo'> & { questionType: string; itemList: NewQuestion[] }
  /** The question in progress, and the option that is being typed. */
  question: NewQuestion
  option: { text: string }
  questionNavigator: PageStack
  questionShowHeaderTab(event: Event): void
  questionNext(): void
  addOption(): void
  itemNext(): void
  save(): Promise<void>
}

const MODEL = 'questionInfo'
const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'

export function addQuestionController(screen: Creation): void {
  BasicController(screen, TYPES.map((value, at) => ({ value, security: '', orderNum: at + 1 })))
  onViewChosen(screen, () => MODEL, () => undefined)
  const stack = createStack()
  /** What was typed as an option and not added is one too. False where there is no room for it. */
  function addTyped(): boolean {
    const isLeft = () => screen.question.itemType !== '回答' && !isEmpty(screen.option.text)
    if (isLeft()) screen.addOption()
    return !isLeft()
  }
  Object.assign(screen, {
    questionnaire: { id: '', questionType: '', questionName: '', questionInfo: '', itemList: [] },
    question: { itemName: '', itemType: '单选', optionList: [] },
    option: { text: '' },
    questionNavigator: stack,
    questionShowHeaderTab: (event) => showHeaderTab(event, MODEL, screen.currentvalue, screen.CURRENT_TOP_SHOW),
    questionNext() {
      const { questionnaire } = screen
      questionnaire.questionType = screen.currentvalue
      if (isEmpty(questionnaire.questionName) || isEmpty(questionnaire.questionInfo)) return showAlert('请输入标题和说明！')
      stack.pushPage('html/questionSurvey/questionItemOption')
    },
    addOption() {
      const { option, question: { optionList } } = screen
      const letter = LETTERS[optionList.length]
      if (isEmpty(option.text)) return showAlert('请填写选项！')
      if (!letter) return showAlert('最多添加26个选项！')
      optionList.push({ optionName: `(${letter}) ${option.text}` })
      option.text = ''
    },
    itemNext() {
      const { question, questionnaire, option } = screen
      if (!addTyped()) return
      if (question.itemType !== '回答' && !question.optionList.length) return showAlert('请完善该题目的选项！')
      if (isEmpty(question.itemName)) return showAlert('请完善该题目！')
      questionnaire.itemList.push({ ...question })
      Object.assign(question, { itemName: '', optionList: [] })
      option.text = ''
    },
    async save() {
      const { question, questionnaire } = screen
      if (!addTyped()) return
      const itemList = [...questionnaire.itemList, ...(isEmpty(question.itemName) ? [] : [question])]
      if (!itemList.length) return showAlert('请完善该题目！')
      // Kept for every attempt: where an answer is lost there is still only one questionnaire.
      questionnaire.id ||= getId()
      if (!(await runAction({ path: '/mobile/question/insert', body: { ...questionnaire, itemList }, refused: '创建失败:', failed: '系统错误!' }))) return
      screen.initData()
      screen.questionSurveyNavigator.popPage()
      showAlert('创建成功')
    },
  } satisfies Partial<Creation>)
}

/** What colleagues are asked. */
export interface Questionnaire {
  id: string
  questionName: string
  questionInfo: string
  questionType: QuestionnaireType
  /** 'Y': the user has answered it. */
  participateFlag?: 'Y' | 'N'
  itemList?: Question[]
}

export const TYPES = ['问卷', '投票', '答题'] as const
export type QuestionnaireType = (typeof TYPES)[number]

export interface Option {
  id: string
  /** Begins with its letter. */
  optionName: string
  /** It is ticked. */
  checked?: boolean
}

export interface Question {
  id: string
  questionId: string
  itemName: string
  itemType: string
  optionList?: Option[]
  /** What was written, or the name of the chosen option. */
  textAns?: string | undefined
  selectAns?: string | undefined
  /** How often each answer was given. */
  ansList?: { itemType: string; itemcount: number | string }[]
}

export const KINDS = ['单选', '多选', '回答'] as const
export type Kind = (typeof KINDS)[number]

const CODES: Record<string, Kind> = { Radio: '单选', Multiselect: '多选', Answer: '回答' }

/** How a question is answered; questions name it by its code or by its text. */
export const kindOf = ({ itemType }: Pick<Question, 'itemType'>): string => CODES[itemType] ?? itemType

/** The answer to a question. */
interface Entry {
  questionItemId: string
  answerType: string
  singleSelectName?: string | undefined
  singleSelectId?: string
  singleAnswer?: string | undefined
  list?: { answerSelectName: string; answerSelectId: string }[]
}

export interface Answer {
  list?: Entry[]
}

/** Fills in what the user answered before. Servers tell a choice by its id or by its name. */
export function recall(questions: Question[], { list = [] }: Answer): void {
  for (const question of questions) {
    const entry = list.find(({ questionItemId }) => questionItemId === question.id)
    if (!entry) continue
    const { optionList: options = [] } = question
    const { singleSelectId, singleSelectName, list: ticked = [] } = entry
    question.textAns = entry.singleAnswer
    question.selectAns = options.find(({ id, optionName }) => [singleSelectId, singleSelectName].some((text) => text === id || text === optionName))?.optionName
    for (const option of options) {
      option.checked = ticked.some(({ answerSelectId, answerSelectName }) => answerSelectId === option.id || answerSelectName === option.optionName)
    }
  }
}

const ANSWERS: Record<string, (question: Question) => Partial<Entry>> = {
  单选: ({ selectAns }) => ({ singleSelectName: selectAns }),
  回答: ({ textAns }) => ({ singleAnswer: textAns }),
  多选: ({ optionList = [] }) => ({
    list: optionList.filter(({ checked }) => checked).map(({ id, optionName }) => ({ answerSelectName: optionName, answerSelectId: id })),
  }),
}

export const entryOf = (question: Question): Entry => ({
  questionItemId: question.id, answerType: question.itemType, ...ANSWERS[kindOf(question)]?.(question),
})

/*
 * Stores questionnaires, votes and quizzes, then an answer sheet for each colleague who took part.
 * The questions are first turned into items with ids and option ids, and the answers are drawn
 * from those same items, so they always point to options that exist. Employees must be stored
 * beforehand, since only those of type INNER_EMP are asked.
 */
import type { Seeder } from './world.ts'

/** A question with its options; several can be ticked where it begins with '+', and without options it is answered in words. */
type Question = readonly [text: string, ...options: string[]]

/** Days ago, author, kind, title, text, and whether ZHANGWEI and LIMING have taken part. */
const QUESTIONNAIRES: readonly [ago: number, by: string, type: string, name: string, info: string, isAnswered: boolean, questions: readonly Question[]][] = [
  [9, 'EMP-10', '问卷', '配送时间意见征集', '请按您负责的网点的实际情况填写，大约两分钟。', true, [
    ['网点希望什么时候到货？', '早上六点前', '上午', '下午'],
    ['+哪些产品最常缺货？', '纯牛奶', '鲜牛奶', '酸奶', '儿童奶'],
    ['您对配送还有什么建议？'],
  ]],
  [3, 'EMP-11', '问卷', '营销助手使用反馈', '您的意见会用来改进下一个版本。', false, [
    ['您每天打开几次？', '十次以内', '十到三十次', '三十次以上'],
    ['+哪些功能用得最多？', '拜访', '订单', '日报', '报表'],
    ['最想改进的一点是什么？'],
  ]],
  [6, 'EMP-02', '投票', '春游去哪里', '每人一票，周五下班前结束。', true, [['您想去哪里？', '紫金山', '玄武湖', '栖霞山']]],
  [2, 'EMP-10', '投票', '下月主推新品', '请选出您认为最好卖的产品。', false, [['下月主推哪一个？', '希腊酸奶', '黄桃果粒酸奶', 'A2纯牛奶']]],
  [5, 'EMP-11', '答题', '冷链知识小测验', '共两题，答完请再看一遍知识库里的文章。', false, [
    ['低温奶应该保存在多少度？', '0度以下', '2至6度', '10度左右'],
    ['+冰柜温度偏高时应该做什么？', '检查柜门', '转移低温奶', '登记报修', '拔掉电源'],
  ]],
]

const WORDS = ['希望固定司机', '周末也能送', '提前半小时电话通知', '没有意见', '打开再快一点']

/** What colleagues ask each other, and what was answered. */
export const questions: Seeder = ({ store, past, between, pick }) => {
  const people = store.list('emp').filter(({ emp_type }) => emp_type === 'INNER_EMP')
  QUESTIONNAIRES.forEach(([ago, createdBy, questionType, questionName, questionInfo, isAnswered, asked], at) => {
    const id = `QU-${at + 1}`
    const itemList = asked.map(([text, ...options], number) => {
      const itemId = `${id}-${number + 1}`
      // Letters run from A to D, so a question can have four options at most. The third option of
      // the second question in QU-1 gets the id QU-1-2-3 and the name (C) 酸奶.
      const optionList = options.map((option, letter) => ({ id: `${itemId}-${letter + 1}`, optionName: `(${'ABCD'[letter]}) ${option}` }))
      // The plus sign only marks the kind of question and is taken out of the visible text.
      return {
        id: itemId, questionId: id, itemName: text.replace('+', ''),
        itemType: text.startsWith('+') ? 'Multiselect' : options.length ? 'Radio' : 'Answer', optionList,
      }
    })
    store.put('questionnaire', { id, questionType, questionName, questionInfo, itemList, createdBy, created: past(ago, '09:30') })

    for (const { id: empId, name } of people) {
      const isDemoUser = empId === 'EMP-01' || empId === 'EMP-02'
      // The two demo users follow the table, so it is known what they still have to answer; for
      // the others chance decides.
      if (isDemoUser ? !isAnswered : between(0, 3) === 0) continue
      const list = itemList.map(({ id: questionItemId, itemType, optionList }) => {
        const entry = { questionItemId, answerType: itemType }
        if (itemType === 'Answer') return { ...entry, singleAnswer: pick(WORDS) }
        // Picked only after open questions have returned, because their option list is empty.
        const chosen = pick(optionList)
        if (itemType === 'Radio') return { ...entry, singleSelectName: chosen.optionName, singleSelectId: chosen.id }
        // The picked option is always ticked, so a sheet never holds an empty choice; others join
        // it by chance.
        const ticked = optionList.filter((option) => option === chosen || between(0, 2) === 0)
        return { ...entry, list: ticked.map((option) => ({ answerSelectName: option.optionName, answerSelectId: option.id })) }
      })
      // Sheets are dated one day after the question, so the table needs an age of at least 1. The
      // id allows one sheet per person and questionnaire.
      store.put('questionnaireAnswer', { id: `${id}-${empId}`, questionId: id, empId, empName: name, answerDt: past(ago - 1, '14:00'), list })
    }
  })
}

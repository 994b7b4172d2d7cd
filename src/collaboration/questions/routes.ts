import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/questionSurvey/questionSurveyItem': undefined
    'html/questionSurvey/answer': undefined
    'html/questionSurvey/answerReadOnly': undefined
    'html/questionSurvey/createQuestionSurvey': undefined
    'html/questionSurvey/questionItemOption': undefined
  }
}

export const routes: Routes = {
  'html/questionSurvey/questionSurvey': () => import('./list.vue'),
  'html/questionSurvey/questionSurveyItem': () => import('./questionnaire.vue'),
  'html/questionSurvey/answer': () => import('./answer.vue'),
  'html/questionSurvey/answerReadOnly': () => import('./results.vue'),
  'html/questionSurvey/createQuestionSurvey': () => import('./create.vue'),
  'html/questionSurvey/questionItemOption': () => import('./question.vue'),
}

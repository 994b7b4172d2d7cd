import { agreed } from '@/app/alert'
import type { Answers } from '@/services/action'

/** What is said of a request: its text with the server's reason, or with what came back in place of an answer, and `end` after it. */
export const says = (refused: string, failed = refused, end = ''): Answers => ({
  refused: (reason) => refused + reason + end,
  failed: ({ data }) => failed + (data && typeof data === 'object' ? JSON.stringify(data) : '出现网络异常，请检查网络或者重新登录！') + end,
})

/** A question of these screens: their buttons are named otherwise than elsewhere. */
export const confirmed = (question: string): Promise<boolean> => agreed(question, '操作提示', ['取消', '确认'])

/** Before a step back that gives something up. */
export const givesUp = (): Promise<boolean> => confirmed('当前记录尚未保存，是否放弃？')

import { getNowDateShort } from '@/app/helpers'
import { root } from '@/app/state'
import { ask } from '@/platform/dialogs'
import { runQuery } from '@/services/query'
import type { OpenVisit, Visit } from './records'

/** Refuses a sign-in while the user is still at another outlet today, and names it. */
export const noOtherVisit =
  (refused: (reason: string) => string) =>
  async ({ visitData, kind }: OpenVisit): Promise<boolean> => {
    const reply = await runQuery<Visit[]>({
      path: '/qz/visitRecords/queryAll',
      params: { postnId: root.user.postn_id, visitType: kind.visitType, status: 'visitting', currentDate: getNowDateShort() },
      refused,
      failed: '查找当天是否存在拜访中的拜访出错',
    })
    if (!reply) return false
    const other = reply.result.filter(({ id }) => id !== visitData.id).at(-1)
    if (!other) return true
    void ask({ title: '提示', message: `请先完成上一个网点：‘${other.dotName}’的拜访`, buttons: ['确定'] })
    return false
  }

import { root } from '@/app/state'
import { http, type Envelope } from '@/services/http'
import { noOpenCoaching } from '../busy'
import { recorded, type Gate } from '../rules'
import { SIGN_FIRST, type VisitKind } from './kind'

const PLACED: Gate = ['placed', '请获取网点定位后再进行协访']
const ENDED = { Inrange: '已签退', Outrange: '范围外签退成功' }

/** The id of the coaching, under which the coach's signs and values stand beside those of the visitor. */
const coaching: VisitKind['assistId'] = ({ beAssister }) => beAssister!.id

/** Whether the coach has signed at an earlier outlet: only his first sign begins the coaching. */
async function hasBegun(assistId: string): Promise<boolean> {
  const query = http.get<never, Envelope & { total: number }>('/qz/visitExecuteSteps/queryExistsAssistSign', { assistId })
  const reply = await query.catch(() => undefined)
  return Boolean(reply?.success && reply.total > 0)
}

/** A supervisor accompanies somebody else's store visit. That visit goes its own way. */
export const coachingVisit: VisitKind = {
  visitType: 'Assistance',
  title: '协访',
  menu: 'assistVisit',
  temp: { text: '临时拜访' },
  pages: { sign: 'html/assistVisit/assist.visit.sign', step: 'html/assistVisit/assist.visit.step.item' },

  setQuery: () => ({ queryVisitType: 'Assistance', postnId: root.user.postn_id }),
  status: ({ visitStepList }) => (visitStepList ? recorded(visitStepList) : 'notVisit'),
  move: ({ visitData }, status) => void (visitData.coachedStatus = status),

  signIn: [['today', '只能进行当天的协访'], ['setLoaded', '正在请求执行步骤，请稍后...'], PLACED],
  isFree: noOpenCoaching,
  signOut: [SIGN_FIRST, ['today', '只能进行当天的协访签退'], PLACED],
  minSeconds: ({ limitTimeLength }) => limitTimeLength,
  openStep: [SIGN_FIRST, ['todayOrFinished', '只能进行当天的协访数据采集']],
  openContent: [SIGN_FIRST],

  sign: {
    titles: { signIn: '签到', signOut: '签退' },
    comments: { signIn: '协访签到', signOut: '协访签退' },
    attendance: { refused: '请求失败', failed: '请求异常' },
    signIn: { done: '签到成功', refused: '签到失败', failed: '签到异常' },
    firstSignOut: { done: ENDED, refused: '签退失败', failed: '签退异常' },
    repeatedSignOut: { done: ENDED, refused: '签退失败', failed: '签退异常' },
    row: () => ({}),
    asked: async (visit, type) => (type === 'signIn' && (await hasBegun(coaching(visit))) ? { signInTime: '' } : {}),
    update: (visit, _status, endDt) => ({ id: coaching(visit), endDt }),
  },
  assistId: coaching,
  step: { question: '你确定要提交吗' },

  contents: [],
  costs: undefined,
  takesOrders: false,
}

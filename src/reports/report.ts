/**
 * A report: what narrows it, and its answer as figures, a chart and a table. It asks when it opens and again with every
 * new filter. All of them are descriptions like this one, and `ReportPage` shows them:
 *
 *     // src/reports/outlets.ts
 *     export const byProvince: Report<object, Province> = {
 *       title: '网点地区分布', path: '/mobile/QzReport/queryAccntTypeNum2', needs: 'org', choosesOrg: true,
 *       sent: (_query, org) => ({ securityModel: 'subOrg', queryOrgId: org.id }),
 *       figures: (rows) => [['有效网点总数:', sum(rows.map(({ privinceNum }) => privinceNum))]],
 *       chart: (rows) => ring('省市区数量', rows.map(…)),
 *     }
 *     // src/reports/routes.ts
 *     'html/form/form3': reportOf(async () => (await import('./outlets')).byProvince),
 */
import { reactive, watch } from 'vue'
import { showAlert } from '@/app/alert'
import type { PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import type { Chart } from '@/charts/charts'
import type { Column } from '@/components/columns'
import type { Rows } from '@/forms/row'
import { wordsOf, type Envelope, type HttpFailure } from '@/services/http'
import { runQuery } from '@/services/query'
import { orgFilter, type OrgFilter } from './organisation'

export interface Report<Query extends object, Row extends object, Data = undefined> {
  title: string | ((query: Query) => string)
  path: string
  /** What the user must belong to. */
  needs?: 'org' | 'postn'
  /** He can choose an organisation below his own. */
  choosesOrg?: true
  /** The filters as they are at first; a detail gets what its opener handed over. */
  query?(data: Data): Query
  /** The parameters. Without an organisation to choose it is the user's own. */
  sent(query: Query, org: OrgFilter['chosen']): object
  /** Nothing is asked while a filter is missing. */
  isReady?(query: Query): boolean
  filters?(report: ReportState<Query, Row>): Rows<Query>
  /** The rows of the reply where they are not its result. */
  rows?(reply: Envelope): Row[]
  answers?: Answers
  /** False for a question that is asked behind the screen. */
  mask?: false
  /** Label and value. */
  figures?(rows: Row[]): (readonly [label: string, value: unknown])[]
  /** Stands above the chart. */
  caption?(rows: Row[]): string
  chart?(rows: Row[]): Chart
  columns?(report: ReportState<Query, Row>): Column<Row>[]
  /** The button at the right of the title leads to the direct orders instead of home. */
  isOfOrders?: true
}

export interface ReportState<Query extends object, Row extends object> {
  query: Query
  /** Where the pickers and details open. */
  stack: PageStack
  org: OrgFilter | undefined
  rows: Row[]
  hasFailed: boolean
  /** There is an answer to the filters as they are. */
  isAnswered: boolean
  find(): Promise<void>
}

interface Answers {
  refused(reason: string): string
  failed(failure: HttpFailure): string
}

const ANSWERS: Answers = { refused: () => '获取数据失败', failed: (failure) => `${wordsOf(failure)}获取数据失败` }

const MISSING = { org: '当前组织无组织id', postn: '当前登陆人无职位Id' }

export function openReport<Query extends object, Row extends object, Data>(
  { path, needs, choosesOrg, query, sent, isReady, rows, answers = ANSWERS, mask }: Report<Query, Row, Data>, stack: PageStack, data: Data,
): ReportState<Query, Row> {
  const isOpen = stillOpen()
  const { org_id: id, org_name: name } = root.user
  let asked = 0
  const state = reactive({
    query: query?.(data) ?? {},
    stack,
    org: choosesOrg ? orgFilter() : undefined,
    rows: [],
    hasFailed: false,
    isAnswered: false,
    async find() {
      if (isReady && !isReady(state.query)) return
      const org = state.org?.chosen ?? { id, name }
      if (needs && !(needs === 'org' ? org.id : root.user.postn_id)) return showAlert(MISSING[needs])
      const mine = ++asked
      let hasFailed = false
      const tell = (text: string) => {
        hasFailed = true
        return isOpen() ? text : undefined
      }
      const reply = await runQuery<Row[]>({
        path, params: sent(state.query, org), mask, refused: (reason) => tell(answers.refused(reason)), failed: (failure) => tell(answers.failed(failure)),
      })
      const result = reply?.result ?? []
      const found = reply && rows ? rows({ ...reply, result }) : result
      // The answer to a later question counts, and of the figures of another filter nothing may stay.
      if (mine === asked) Object.assign(state, { hasFailed, isAnswered: Boolean(reply), rows: found })
    },
  }) as unknown as ReportState<Query, Row>
  watch([() => ({ ...state.query }), () => state.org?.chosen], () => void state.find())
  void state.find()
  return state
}

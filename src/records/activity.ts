import { dealTotalDate, getNowDateLongNoSS, getWeek } from '@/app/helpers'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { getId } from '@/services/ids'
import type { ModuleRecord } from './module'

interface Planned {
  planStartDt?: string
}

/** What somebody plans to do or has done: a call, a visit, a meeting. */
export interface Activity extends ModuleRecord, Planned {
  type?: string
  important?: string
  status?: string
  planEndDt?: string
  actlStartDt?: string
  actlEndDt?: string
  optyId?: string
  description?: string
  empId?: string
  orgId?: string
  postnId?: string
}

/** It has its id from the start: photos are kept under it. */
export function freshActivity(): Activity {
  const { id: empId, org_id: orgId, postn_id: postnId } = root.user
  return {
    id: getId(), dataOperationType: 'new', status: '未开始', important: '中', orgId, postnId, planStartDt: getNowDateLongNoSS(), empId,
  } as Activity
}

const time = { kind: 'date', dateType: 'datetime', xday: true } as const

/** What it is and when, and what is to be done; between them stands whom it is about. */
export const activityRows: Row<Activity>[] = [
  { kind: 'lov', name: 'type', label: '活动类型', lovType: 'TUDO_CD', required: true, pickRequired: true, placeholder: '请选择活动类型' },
  { kind: 'lov', name: 'important', label: '重要性', lovType: 'ACTIVITY_IMPORTANT', required: true, pickRequired: true, placeholder: '请选择重要性' },
  { kind: 'lov', name: 'status', label: '活动状态', lovType: 'EVT_STAT_CD', required: true, pickRequired: true, placeholder: '请选择活动状态' },
  { ...time, name: 'planStartDt', label: '计划开始时间' },
  { ...time, name: 'planEndDt', label: '计划结束时间' },
  { ...time, name: 'actlStartDt', label: '实际开始时间' },
  { ...time, name: 'actlEndDt', label: '实际结束时间' },
]
export const activityContent: Row<Activity> = { kind: 'textarea', name: 'description', label: '活动内容', rowNum: 3, required: true, placeholder: '填写活动内容' }

/** Rows by their day: the days in the order in which they first occur, and the heading of each before its first row. */
export function byDay<R extends Planned>(rows: R[]): { rows: R[]; headings: Map<R, string> } {
  const days = dealTotalDate(rows).map(({ dd = '' }) => dd)
  const groups = new Map(days.map((day) => [day, [] as R[]]))
  for (const row of rows) groups.get(row.planStartDt?.slice(0, 10) ?? '')!.push(row)
  const heading = (day: string) => `${day} ${(day && getWeek(day)) || '无日期'}`.trim()
  return { rows: [...groups.values()].flat(), headings: new Map([...groups].map(([day, [first]]) => [first!, heading(day)])) }
}

export const timeOf = ({ planStartDt = '' }: Planned): string => (planStartDt.length > 15 ? planStartDt.slice(10).trim() : '')

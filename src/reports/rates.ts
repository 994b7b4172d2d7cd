/*
 * Defines two reports that set what was planned in a period against what was done: audits and
 * visits. The audits normalise their row in one helper that both figures and chart call, so the
 * two agree. The visits read the row directly, and choose their organisation by a filter of their
 * own rather than by the organisation levels. Both start with the current month, the audits up to
 * its last day and the visits up to today.
 */
import { ring, told } from '@/charts/charts'
import { ACHIEVED_FIRST } from '@/charts/colours'
import { root } from '@/app/state'
import { pick } from '@/pickers/protocol'
import { periodRows, thisMonth, type Period } from './filters'
import type { Report } from './report'

interface Audits {
  planAuditNum: number | string
  actualAuditNum: number | string
  auditRate: number | string
  temAuditNum: number | string
}

/** The number that a text begins with. */
const whole = (value: unknown) => parseInt(String(value)) || 0
/**
 * Stops at the first character that is not part of the number, so '85.50%' gives 85.5 and the sign
 * added later is not doubled. Missing values give 0.
 */
const decimal = (value: unknown) => parseFloat(String(value)) || 0

/**
 * Without a row everything comes out as 0.
 */
function auditFigures({ planAuditNum, actualAuditNum, auditRate, temAuditNum }: Partial<Audits> = {}) {
  const [plan, actual, temporary] = [whole(planAuditNum), whole(actualAuditNum), whole(temAuditNum)]
  // A plan of 0 must not be divided by. Number drops the trailing zeros that toFixed leaves: 2 of
  // 3 gives 33.33, 6 of 8 gives 25.
  const missed = plan ? Number((((plan - actual) / plan) * 100).toFixed(2)) : 0
  return { plan, actual, temporary, achieved: `${decimal(auditRate)}%`, missed: `${missed}%` }
}

export const audits: Report<Period, Audits> = {
  title: '稽核达成率', path: '/mobile/QzReport/queryAuditRateNum', needs: 'org', choosesOrg: true, mask: false,
  // In February 2024 this is 2024-02-01 to 2024-02-29.
  query: () => thisMonth(),
  filters: () => periodRows,
  sent: (period, { id }) => ({ securityModel: 'subOrg', OrgId: id, ...period }),
  figures([row]) {
    const { plan, actual, achieved, missed, temporary } = auditFigures(row)
    return [
      ['计划稽核数量:', plan], ['实际稽核数量:', actual], ['稽核达成率:', achieved], ['稽核未达成率:', missed], ['临时稽核数量:', temporary],
      ['稽核总数:', actual + temporary],
    ]
  },
  chart([row]) {
    const { plan, actual, achieved, missed } = auditFigures(row)
    // The slices are sized by counts while the legend shows percentages. The legend finds its
    // percentage by the slice's name, so the name here and in the comparison must stay identical.
    const slices = [{ name: '稽核达成率', value: actual }, { name: '稽核未达成率', value: plan - actual }]
    return ring('网点数量', slices, { colours: ACHIEVED_FIRST, legend: ({ name }) => `${name}:${name === '稽核达成率' ? achieved : missed}` })
  },
}

/** Planned, made, rate, temporary and all visits. */
interface Visits {
  leaf1: number | string
  leaf2: number | string
  leaf3: number | string
  leaf5: number | string
  /**
   * The total of all visits is taken from the reply, not added up from leaf2 and leaf5.
   */
  leaf6: number | string
}

/**
 * orgId decides what is asked and orgName is what the filter row shows; both are sent, so they
 * must change together.
 */
interface VisitQuery extends Period {
  orgId: string
  orgName: string
  staff: string
}

/** Who visits. */
const STAFF = [
  { val: 'All', name: '全部' },
  { val: 'Y', name: 'Corvel人员' },
  { val: 'N', name: '非Corvel人员' },
]

export const visitsOfOrg: Report<VisitQuery, Visits> = {
  title: '拜访达成率', path: '/mobile/QzReport/queryOrgVisitPer',
  query: () => ({ ...thisMonth('today'), orgId: root.user.org_id, orgName: root.user.org_name, staff: 'All' }),
  // There is no needs here: without an organisation or a date, find returns silently and shows no
  // alert.
  isReady: ({ orgId, startTime, endTime }) => Boolean(orgId && startTime && endTime),
  filters: ({ stack }) => [
    {
      kind: 'pick', name: 'orgName', label: '组织', placeholder: '请选择组织', required: true,
      async pick(query) {
        const row = await pick('org.pick', stack, { currentSelectOrgId: query.orgId })
        // Going back without a row leaves the filter alone. Both fields are set in one step, so
        // the watcher asks once.
        if (row) Object.assign(query, { orgId: row.id, orgName: row.orgName })
      },
    },
    { kind: 'date', name: 'startTime', label: '选择开始时间', placeholder: '请选择开始时间', required: true },
    { kind: 'date', name: 'endTime', label: '选择结束时间', placeholder: '请选择结束时间', required: true },
    {
      kind: 'pick', name: 'staff', label: '拜访人员选择', placeholder: '请选择拜访人员类型', required: true,
      // The query holds the code, and this turns it into the name on display.
      as: ({ staff }) => STAFF.find(({ val }) => val === staff)?.name,
      async pick(query) {
        const row = await pick('select.pick', stack, { selectPickVal: query.staff, selectPickArr: STAFF, pickTitle: '拜访人员类型', pickRequired: true })
        if (row) query.staff = row.val
      },
    },
  ],
  // 'All' exists only for the picker and is not sent as a code; 'Y' and 'N' go through unchanged
  // in attr7.
  sent: ({ orgId, orgName, startTime, endTime, staff }) =>
    ({ oauthFlag: false, attr1: startTime, attr2: endTime, attr7: staff === 'All' ? '' : staff, orgId, orgName }),
  figures: ([row]) => [
    ['计划拜访数：', row?.leaf1 ?? 0], ['实际拜访数：', row?.leaf2 ?? 0], ['达成率：', row?.leaf3 ?? 0],
    ['临时拜访数量：', row?.leaf5 ?? 0], ['拜访总数：', Number(row?.leaf6 ?? 0)],
  ],
  chart([row]) {
    // Without a row these are NaN, which is why the ring then gets an empty list. A plan of 9 with
    // 7 made gives 2 and 7.
    const [plan, made] = [Number(row?.leaf1), Number(row?.leaf2)]
    return ring(' 月拜访达成率', row ? [{ name: '未拜访数', value: plan - made }, { name: '实际拜访数', value: made }] : [], { legend: told })
  },
}

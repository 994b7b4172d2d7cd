import type { Seeder } from './world.ts'

const ACTIVITIES = [
  ['春节堆头陈列', '陈列', '堆头', -80, -50],
  ['开学季买赠', '促销', '买赠', -30, -12],
  ['端架包柱', '陈列', '端架', -8, 25],
] as const

/** What the firm has paid for at outlets, and what was reported of it. */
export const costs: Seeder = ({ store, day, past, between }) => {
  const outlets = store.list('account').filter(({ acctType }) => acctType === 'Store').slice(0, 200)
  // Those to be visited have what there is to report of already.
  const hasRunning = new Set(store.list('costApply').map(({ linkStoreId }) => linkStoreId))
  outlets.forEach((outlet, at) => {
    const { id: linkStoreId, acctParentId, acctParentName: acctAgencyName, postnId, orgId, createdBy, lng, lat } = outlet
    ACTIVITIES.slice(at % 2).forEach(([activityName, activityType, activitySubType, start, end], number) => {
      if (end > 0 && hasRunning.has(linkStoreId)) return
      const id = `FY${String(at + 1).padStart(4, '0')}${number + 1}`
      const [activityStartDate, activityEndDate] = [day(start), day(end)]
      store.put('costApply', {
        id, activityName, activityType, activitySubType, activityStartDate, activityEndDate, status: end < 0 ? 'Ended' : 'Running',
        linkStoreId, acctParentId, acctAgencyName, acctClass: 'Store', lng, lat, salesCenter: 'NormalSalesCenter', subjectName: `${activityType}费`,
      })
      if (end > 0) return
      const created = past(-end, `${between(10, 16)}:20`)
      store.put('costFeedback', {
        id: `FK${id.slice(2)}`, applyId: id, applyName: activityName, storeId: linkStoreId, empName: outlet.primaryPostnEmpName,
        postnId, orgId, createdBy, created, startDate: activityStartDate, endDate: activityEndDate, status: 'Approved',
        ...(number ? { inspectId: `JH${id.slice(2)}`, feedbackType: 'Audit' } : { feedbackType: 'Daily' }),
      })
    })
  })
}

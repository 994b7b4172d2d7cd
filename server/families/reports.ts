/*
 * Works out the home reports anew for each request from opportunities, accounts and other records.
 * select first narrows the records to what the user may see, then they are sorted, grouped by
 * countBy or counted by month. Nothing is stored, so the figures follow each change at once.
 */
import { refuse } from '../envelope.ts'
import type { Call, Family } from '../family.ts'
import type { Kind } from '../kinds.ts'
import { nameOf } from '../seed/valueLists.ts'
import { select } from '../selection.ts'
import type { Row } from '../store.ts'

const opportunities = (call: Call) => select({ kind: 'opty', scope: true }, call)

const countBy = (rows: readonly Row[], field: string) => {
  const counts = new Map<unknown, number>()
  // The pairs come in the order in which the values first appear. Records without the field are
  // counted together under undefined.
  for (const row of rows) counts.set(row[field], (counts.get(row[field]) ?? 0) + 1)
  return [...counts]
}

/** The figures of the home reports, worked out from the records. */
export const reports: Family = (api) => {
  api.get('/mobile/report/queryOptyTop10Report', (call) =>
    opportunities(call).sort((a, b) => Number(b.amount) - Number(a.amount)).slice(0, 10),
  )

  api.get('/mobile/report/queryOptyStageReport', (call) => {
    const rows = opportunities(call)
    // The rate is a percentage with one decimal: 1 of 3 gives 333 / 10 = 33.3. Without
    // opportunities there are no groups, so nothing is divided by 0.
    return countBy(rows, 'stage').map(([stage, num]) => ({
      stageType: nameOf('OPTY_STAGE', stage), num, rate: Math.round((num / rows.length) * 1000) / 10,
    }))
  })

  api.get('/mobile/report/queryAccntTypeReport', (call) => {
    const outlets = select({ kind: 'account', scope: true, where: (row) => Boolean(row.terminalType) }, call)
    return countBy(outlets, 'terminalType').map(([type, num]) => ({ accntType: nameOf('QZ_ACC_CHANNELE', type), num }))
  })

  api.get('/mobile/report/queryReport', (call) => (call.params.type === 'appInfo' ? [briefing(call)] : refuse('暂无该报表数据')))
}

/** How many records of each kind this month has brought. */
function briefing(call: Call) {
  // The first seven characters are year and month, such as '2024-02', and a record counts if its
  // created text begins with them.
  const month = call.clock.text().slice(0, 7)
  const made = (kind: Kind) => select({ kind, scope: true, where: (row) => String(row.created).startsWith(month) }, call).length
  return {
    acctcount: made('account'), contcount: made('contact'), cluecount: made('clue'),
    optycount: made('opty'), actioncount: made('flowUp'), ordercount: made('order'),
  }
}

import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'

const PLAN = { kind: 'workplan' as const, scope: true as const }

/** What people plan to do, in both editions. Whoever stands above them sees and changes it too. */
export const workplans: Family = (api) => {
  api.list('/mobile/workplan/queryByExamplePage', {
    ...PLAN, search: ['dec', 'accnt', 'type'], sort: '-created', map: (row, { store }) => ({ ...row, emp: store.get('emp', row.createdBy)?.name }),
  })
  api.save('/mobile/workplan/upsert', { ...PLAN, check: ({ dec }) => void (dec || refuse('请填写计划工作内容')) })
  api.remove('/mobile/workplan/deleteById', PLAN)
}

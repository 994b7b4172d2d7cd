/*
 * Fills a screen with the filters and actions for a paged list of visits, and keeps that list in
 * step with the filters. A change of query or organisation leads to getVisitInfo, which starts the
 * list anew, while searchMore continues from the page info at hand. The members are assigned
 * before the watchers are set up, because these read them at once.
 */
import { watch } from 'vue'
import { getDateForNDay } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Rows } from '@/forms/row'
import { pick } from '@/pickers/protocol'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { scopeOf } from './filters'
import { orgFilter, type OrgFilter } from './organisation'

export interface CollectedVisit {
  id: string
  ownerName: string
  visitCount?: number
  startTime?: string
  endTime?: string
  postnName?: string
  acctCode?: string
  acctName?: string
  visitType?: string
  address?: string
  visitImagesList?: { url: string }[]
}

interface VisitQuery {
  schedule: string
  ownerId: string
  ownerName: string
  /** Position of the chosen employee. */
  postnId: string
  visitType: string
}

export interface CollectedVisits {
  visitCjResultNavigator: PageStack
  query: VisitQuery
  org: OrgFilter
  filters: Rows<VisitQuery>
  visitInfo: PageInfo<CollectedVisit>
  getVisitInfo(): void
  searchMore(): void
}

/**
 * The three fields describe one employee and are emptied together; a leftover ownerId would still
 * be sent.
 */
const NOBODY = { ownerId: '', ownerName: '', postnId: '' }

/** What was done and photographed on a day, by an organisation or one of its people. */
export function collectedVisitsController(screen: CollectedVisits): void {
  const stack = createStack()
  // The list and the employee picker both send this same value.
  const securityModel = scopeOf('formVisitCjResultCount')
  // A function, so that each request takes the organisation chosen at that moment.
  const chosen = () => ({ orgId: screen.org.chosen.id, orgName: screen.org.chosen.name })
  Object.assign(screen, {
    visitCjResultNavigator: stack,
    query: { schedule: getDateForNDay(0), ...NOBODY, visitType: '' },
    org: orgFilter({ withCentres: true }),
    filters: [
      {
        kind: 'pick', name: 'ownerName', label: '人员', placeholder: '人员选择',
        async pick(query) {
          const row = await pick('visit.emp.pick', stack, { currentSelectEmp: query.ownerId, currentParams: { orgId: chosen().orgId, securityModel } })
          // An answer of undefined leaves the query alone; any other empty answer removes the
          // employee.
          if (row !== undefined) Object.assign(query, row ? { ownerId: row.id, ownerName: row.name, postnId: row.postnId } : NOBODY)
        },
        clear: (query) => Object.assign(query, NOBODY),
      },
      { kind: 'lov', name: 'visitType', label: '类型', title: '拜访类型', placeholder: '类型选择', lovType: 'QZ_VIS_TYPE', clear: (query) => (query.visitType = '') },
      { kind: 'date', name: 'schedule', label: '日期', placeholder: '日期选择', max: getDateForNDay(0), xday: true },
    ],
    getVisitInfo() {
      const params = { ...screen.query, ...chosen(), securityModel, appId: root.user.appId }
      queryInto(screen, 'visitInfo', pageInfo<CollectedVisit>('/mobile/QzReport/queryVisitImagePage', params))
    },
    searchMore: () => void (screen.visitInfo = queryNextPageInfo(screen.visitInfo)),
  } satisfies Partial<CollectedVisits>)
  // Spreading reads every field, so a change to one of them is noticed, and fields set together
  // lead to one request. If the organisation changes while an employee is set, the other watcher
  // only clears him, and this one does the asking.
  watch(() => ({ ...screen.query }), screen.getVisitInfo)
  // Whoever was chosen belongs to another organisation; without him the visits are asked for anyway.
  watch(() => screen.org.chosen.id, () => (screen.query.ownerId ? void Object.assign(screen.query, NOBODY) : screen.getVisitInfo()))
  // The watchers don't run when they are created, so the first list is asked for here.
  screen.getVisitInfo()
}

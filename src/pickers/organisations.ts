/*
 * Describes the pickers for organisations, periods and shipping dates. Two organisation pickers
 * spread the same base and differ in their source and preset mark, while the list of several
 * organisations takes its source from what opened it. The date picker makes its rows on the phone.
 */
import { getNowDateShortn, words } from '@/app/helpers'
import { root } from '@/app/state'
import type { Line } from '@/components/rowLines'
import { getlov } from '@/services/lov'
import { picker } from './pick.controller'
import { main } from './products'
import type { MonthRow, OrgRow, ShipDateRow } from './rows'

/**
 * A tap marks by `orgId` and `confirm` finds the row by it, while 'org.pick' compares its preset
 * mark by `id` until the first tap.
 */
const org = {
  title: '组织列表',
  key: 'orgId' as const,
  shows(row: OrgRow): Line[] {
    const own = row.id === root.user.org_id ? '(我的组织)' : ''
    const type = row.orgId === root.user.org_id || !row.orgType ? '' : words`(${getlov(row.orgType, 'ORG_TYPE')})`
    return [(row.orgName ?? '') + own + type]
  },
}

/** The organisations of a dealer or a contact, by what opened the viewer. */
const OWNERS: Record<string, { path: string; id: () => unknown }> = {
  dealerPickOrg: { path: '/mobile/pick/queryMultiOrg', id: () => root.currentSelectDealerId },
  contactPickOrg: { path: '/mobile/pick/queryContactMultiOrg', id: () => root.currentSelectContactId },
}

export const organisationPickers = {
  'org.pick': picker<OrgRow>({
    ...org, path: '/qz/picker/queryPickerOrgs', searchModel: 'orgPickController', current: () => root.currentSelectOrgId, currentKey: 'id',
  }),
  'org.report.pick': picker<OrgRow>({
    ...org,
    path: '/qz/picker/queryReportPickerOrgs',
    params: () => ({ id: root.currentSelectOrgId }),
  }),
  'org.multi.pick': picker<OrgRow & { isDefault?: string }>({
    title: '所选的组织',
    // Looked up at each query, so `root.pickType` must be one of the keys of `OWNERS`; another
    // value gives no path and no account id.
    path: () => OWNERS[root.pickType]?.path ?? '',
    params: () => ({ accntId: OWNERS[root.pickType]?.id() }),
    tap: 'nothing',
    shows: (row) => [row.orgName, ...main(row.isDefault)],
  }),
  'week.pick': picker<MonthRow>({
    title: '周期列表',
    path: '/qz/picker/queryMonthList',
    current: () => root.currentSelectWeekId,
    shows: (row) => [row.monthName],
  }),
  'date.pick': picker<ShipDateRow>({
    title: '期望发货日期',
    path: '',
    // With `local` present the controller takes its rows from here and sends no request. Days 1 to
    // 3 give tomorrow up to the third day from now.
    local: () => [1, 2, 3].map((days) => ({ date: getNowDateShortn(days) })),
    key: 'date',
    current: () => root.currentSelectShip,
    shows: (row) => [row.date],
  }),
}

/*
 * Describes the pickers for contacts, employees, customer teams and the address book. The contact
 * descriptor is exported by itself because its screen adds to it; the others stand in one table.
 * Those with `tap: 'tick'` answer an array on confirmation, while the rest answer one row as soon
 * as it is tapped.
 */
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { joined, picker, type PickerKind, type Ticked } from './pick.controller'
import type { ContactRow, EmployeeRow, PersonRow, PostnRow, TeamMemberRow, VisitEmployeeRow } from './rows'

const EMPLOYEES = '员工列表'

/** The contact picker's own screen adds the ways to make a new contact. */
export const contactKind: PickerKind<ContactRow> = {
  title: '联系人列表',
  path: '/mobile/pick/queryContact',
  // A false condition spreads nothing, so the filter and the contact's own id are sent only when a
  // superior is being chosen.
  params: ({ purpose }) => ({
    searchText: '',
    accntId: root.ContactCurrentSelectAccntId,
    ...(purpose === 'selectParContact' && { parContactFilterFlag: 'Y', id: root.currentId }),
  }),
  searchModel: 'contactPickController',
  current: () => root.currentSelectContact,
  none: { isShown: () => !root.ContactPickRequired },
  shows: (row) => [row.contactsName, joined('/', row.position, row.mobilePhone)],
}

export const peoplePickers = {
  'employee.pick': picker<EmployeeRow>({
    title: EMPLOYEES,
    path: '/mobile/pick/queryEmp',
    params: () => ({ searchText: '' }),
    searchModel: 'pickEmpList',
    current: () => root.currentSelectEmp,
    none: {},
    letters: true,
    shows: (row) => [row.name, row.tel ?? ''],
  }),
  'visit.emp.pick': picker<VisitEmployeeRow>({
    title: EMPLOYEES,
    path: '/qz/picker/queryPickerEmpList',
    // The blank text comes last and so replaces one that the caller's parameters may carry.
    params: () => ({ ...root.currentParams, searchText: '' }),
    searchModel: 'pickEmpList',
    // The controller marks "不选择" only for null or undefined. Without this step an empty value
    // would be kept as the mark, and no row would match it.
    current: () => (isEmpty(root.currentSelectEmp) ? null : root.currentSelectEmp),
    none: {},
    shows: (row) => [row.name],
  }),
  'postn.emp.pick': picker<PostnRow>({
    title: EMPLOYEES,
    path: '/mobile/pick/queryPostnEmp',
    params: () => ({ searchText: '' }),
    searchModel: 'pickPostnEmpList',
    current: () => root.currentSelectEmp,
    letters: true,
    shows: (row) => [row.name, row.postnName ?? ''],
  }),
  'team.list.multi.pick': picker<TeamMemberRow>({
    title: '客户团队列表',
    path: '/qz/picker/queryPickTeamlist',
    searchModel: 'teamListMultiPickController',
    tap: 'tick',
    shows: (row) => [row.empName, row.postnName ?? '', row.orgName ?? ''],
  }),
  'employee.multi.pick': picker<PersonRow & Ticked>({
    title: EMPLOYEES,
    path: '/mobile/addressBook/queryAddressBookList',
    params: () => ({ searchText: '' }),
    tap: 'tick',
    // Gets only the rows that have just come, so a tick removed on an earlier page is not set
    // again. Both ids are compared as strings, so 7 matches '7'. Without a list from the caller
    // the set is empty and nothing is ticked.
    arrived(rows) {
      const chosen = new Set(root.currentSelectEmpList?.map(({ empId }) => String(empId)))
      for (const row of rows) if (chosen.has(String(row.id))) row.click = true
    },
    shows: (row) => [row.fatName, row.posinName ?? '', row.orgName ?? ''],
  }),
}

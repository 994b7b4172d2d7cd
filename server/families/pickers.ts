/*
 * Answers the selection lists of the clients: addresses, vans, contacts, employees, positions,
 * organisations, product values, months and approvers. Most routes hand a description of kind,
 * scope, filters and search to api.list; the others build their rows themselves and many of them
 * pass these through page. orgRow and employee give organisations and people the same form
 * wherever they are offered. The routes read from the store and write nothing.
 */
import { approversAbove } from '../approvals.ts'
import type { Call } from '../call.ts'
import type { Family } from '../family.ts'
import { OF_ACCOUNT } from '../rights.ts'
import { orgsBelow } from '../scope.ts'
import { page } from '../selection.ts'
import { positionsOf } from '../session.ts'
import type { Row, Store } from '../store.ts'

/** An organisation as the pickers show it, with those of each level above it. */
function orgRow(org: Row, { store }: Pick<Call, 'store'>) {
  const above: Record<string, unknown> = {}
  // The walk starts at the organisation itself and notes each name under its type, so a Region
  // below a District fills both fields, while a District has region ''. It ends where no parent is
  // found, so parentId must never form a circle.
  for (let at: Row | undefined = org; at; at = store.get('org', at.parentId)) above[String(at.type)] = at.name
  return {
    id: org.id, orgId: org.id, orgName: org.name, orgType: org.type, orgLevelNum: org.levelNum, parentOrgId: org.parentId,
    salesCenter: above['Marketing Center'] ?? '', bigRegion: above.District ?? '', region: above.Region ?? '',
  }
}

/** An employee with the position he works in. */
function employee(store: Store, emp: Row, postnId = positionsOf(emp)[0]) {
  // Unless a position is passed in, the employee's first one is taken. If it has no organisation,
  // the fields of the organisation stay undefined. An organisation without a parent stands in as
  // its own managerOrgName.
  const postn = store.get('postn', postnId)
  const org = store.get('org', postn?.orgId)
  const { id, name, phone, enu, login } = emp
  return {
    id, name, tel: phone, enu, firstLetter: String(login)[0], postnId, postnName: postn?.postnName,
    orgId: org?.id, orgName: org?.name, managerOrgName: store.get('org', org?.parentId)?.name ?? org?.name,
  }
}

const isInner = (emp: Row) => emp.emp_type === 'INNER_EMP'

/** Every position with the person who fills it; his name is looked up by text or initials. */
const staffedPositions = ({ store, params }: Call) => {
  // The text is put in capitals, so 'lm' looks for 'LM'. An empty text finds all inner employees.
  const text = (params.searchText ?? '').toUpperCase()
  // An employee with two positions gives two rows. The id after the spread replaces his own with
  // that of the position, which is why his is kept as empId.
  return store
    .list('emp')
    .filter((emp) => isInner(emp) && (String(emp.name).includes(text) || String(emp.enu).includes(text)))
    .flatMap((emp) => positionsOf(emp).map((id) => ({ ...employee(store, emp, id), id, empId: emp.id, empName: emp.name })))
    .sort((a, b) => a.firstLetter!.localeCompare(b.firstLetter!))
}

/** The different values of a product field, in the products' order. */
const valuesOf = (store: Store, field: string, test: (row: Row) => boolean = () => true) =>
  [...new Set(store.list('product').filter(test).map((row) => String(row[field])))]

/** Who can approve what the user submits. */
const approvers = ({ store, user }: Call) => approversAbove(store, user.postn_id).map(({ postn, emp }) => employee(store, emp, postn.id))

export const pickers: Family = (api) => {
  // The parameter accntId is matched against the field acctId, and OF_ACCOUNT is the condition on
  // the records. The routes below share both.
  const ofAccount = { filters: { accntId: 'acctId' }, where: OF_ACCOUNT }

  api.list('/mobile/pick/queryAddr', { kind: 'acctAddress', ...ofAccount })
  api.list('/qz/carInfo/queryByExamplePage', {
    kind: 'carInfo', scope: { dealer: ['acctId'] }, match: ['inventoryType', 'status', 'acctId'], search: ['carNumber', 'warehouseName'],
  })
  api.list('/mobile/pick/queryMultiSaleRegion', { kind: 'saleRegion', ...ofAccount, sort: 'id' })
  api.list(['/mobile/pick/queryAccntLov1', '/mobile/pick/queryAccntLov2'], { kind: 'acctLov', ...ofAccount, match: ['lovType'], sort: 'id' })

  api.get('/mobile/pick/queryProdType', (call) => {
    const text = call.params.searchText ?? ''
    // Many products share a model, so the distinct names become the rows, and each name serves as
    // its own id.
    const models = valuesOf(call.store, 'modelName', (row) => String(row.modelName).includes(text))
    return page(models.map((modelName) => ({ id: modelName, modelName, company: '青竹乳业', comments: '' })), {}, call)
  })
  api.get('/mobile/directOrderItem/queryLogisBill', ({ store }) => valuesOf(store, 'descLogisBill').map((descLogisBill) => ({ descLogisBill })))
  api.get('/qz/product/queryProdCategory', ({ store, params }) =>
    valuesOf(store, 'descTypeBill', (row) => !params.descLogisBill || row.descLogisBill === params.descLogisBill).map((descTypeBill) => ({ descTypeBill })),
  )

  // parContactFilterFlag ignores its value and leaves out the contact whose id is among the
  // parameters.
  api.list('/mobile/pick/queryContact', {
    kind: 'contact',
    where: OF_ACCOUNT,
    filters: { ...ofAccount.filters, parContactFilterFlag: (row, _value, { params }) => row.id !== params.id },
    search: ['contactsName', 'mobilePhone'],
  })

  api.list('/mobile/pick/queryEmp', { kind: 'emp', where: isInner, search: ['name', 'enu'], sort: 'login', map: (emp, { store }) => employee(store, emp) })
  api.get(['/mobile/pick/queryPostnEmp', '/qz/picker/queryPickTeamlist'], (call) => page(staffedPositions(call), {}, call))
  api.list('/qz/picker/queryPickerEmpList', {
    kind: 'emp', where: isInner, search: ['name', 'enu'], sort: 'login',
    filters: {
      // The organisation is that of the employee's first position; any further positions he has
      // aren't looked at.
      orgId: (emp, orgId, { store }) => orgsBelow(store, orgId).has(String(employee(store, emp).orgId)),
      // Any type but 'notOneEmp' keeps everybody. With it, those whose first position is the sent
      // postnId drop out.
      filterType: (emp, type, { params }) => type !== 'notOneEmp' || positionsOf(emp)[0] !== params.postnId,
    },
    map: (emp, { store }) => employee(store, emp),
  })

  // The base of the organisation lists below, each of which overrides or adds what it needs.
  const org = { kind: 'org' as const, search: ['name'], sort: 'levelNum', map: orgRow }
  api.list('/qz/picker/queryPickerOrgs', org)
  // The sent id is compared with parentId, so the reply holds the direct children: ORG-JS gives
  // ORG-NJ and ORG-SZ.
  api.list('/qz/picker/queryReportPickerOrgs', { ...org, filters: { id: 'parentId' } })
  // Starts at the user's own organisation. The large page lets the tree come in one reply.
  api.list('/qz/picker/treeOrgnizationList', { ...org, pageSize: 2000, where: (row, { store, user }) => orgsBelow(store, user.org_id).has(row.id) })
  // An account and a contact belong to the organisation that looks after them.
  for (const [path, kind] of [['queryMultiOrg', 'account'], ['queryContactMultiOrg', 'contact']] as const) {
    api.list(`/mobile/pick/${path}`, {
      ...org,
      // At most one organisation passes. For an unknown account or contact the right side is
      // undefined and the list is empty.
      where: (row, { store, params }) => row.id === store.get(kind, params.accntId)?.orgId,
      map: (row, call) => ({ ...orgRow(row, call), isDefault: 'Y' }),
    })
  }
  api.get('/mobile/OrgFilter/queryAll', (call) => {
    const { store, user, params } = call
    const below = (id: string) => store.list('org').filter((row) => row.parentId === id)
    // The client opens the tree step by step: first the user's own organisation, then the direct
    // children of the one it sends. cnt says how many children a row has, so 0 marks a leaf.
    const rows = params.parentid ? below(params.parentid) : [store.get('org', user.org_id)!]
    return page(rows.map((row) => ({ id: row.id, orgName: row.name, cnt: below(row.id).length })), {}, call)
  })
  api.get('/qz/picker/queryMonthList', (call) => {
    const now = call.clock.now()
    const months = Array.from({ length: 24 }, (_, ago) => {
      // Date carries a negative month into the year before: from January 2024, one month back is
      // December 2023. Day 1 is needed because counting back from the 31st would run over into the
      // wrong month where a month is shorter.
      const at = new Date(now.getFullYear(), now.getMonth() - ago, 1)
      const month = String(at.getMonth() + 1).padStart(2, '0')
      return { id: `${at.getFullYear()}-${month}`, monthName: `${at.getFullYear()}年${month}月` }
    })
    return page(months, {}, call)
  })

  api.get('/mobile/approvalFlow/queryUserSelectPage', (call) => page(approvers(call), {}, call))
}

import { concernsUser, renewFlow, runningFlow, submitForApproval } from '../../approvals.ts'
import { entry } from '../../body.ts'
import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import type { SaveOptions } from '../../saving.ts'
import { accountOwner, inScope } from '../../scope.ts'
import { select } from '../../selection.ts'
import type { Row } from '../../store.ts'

const search = ['acctName', 'acctCode', 'address', 'fstContactName', 'fstContactPhone']

const filters = {
  // 'dot' asks for outlets of either kind.
  acctType: (row: Row, value: string) => (value === 'dot' ? String(row.acctType).endsWith('Store') : row.acctType === value),
  // Screens that offer accounts for a new visit or order ask for 'N': those not closed to business.
  acctStatus: (row: Row, value: string) =>
    value === 'N' ? !['N', 'INACTIVE'].includes(String(row.acctStatus)) : row.acctStatus === value,
}

/** A KA store shows how many lines were ordered for it today: so one sees whom one has served. */
function withOrderLines(row: Row, { store, clock }: Call): Row {
  // KA customers have a name of their own for it.
  if (row.acctType === 'KA') return { ...row, mainAddr: row.address }
  if (row.acctType !== 'KAStore') return row
  const today = date(clock.now())
  const isToday = (line: Row) => line.acctId === row.id && String(line.created).startsWith(today)
  return { ...row, acctDiretOrederCount: store.list('directOrderItem').filter(isToday).length }
}

const FIELDS = { AcctName: 'acctName', Province: 'province', City: 'city', District: 'district', Addr: 'address' }
const PLACE = { oldLng: 'lng', oldLat: 'lat', oldLocateAddr: 'locateAddr' }

/** For whoever decides on a change: what was asked for, and what stood there before. */
function withRequest(row: Row, call: Call): Row {
  const flow = call.params.approveId && call.store.get('approvalFlow', call.params.approveId)
  if (!flow || flow.flowObjId !== row.id || !concernsUser(flow, call)) return withOrderLines(row, call)
  const shown = { ...withOrderLines(row, call) }
  const [changes, before] = [{ ...row, ...(flow.changes as object) } as Row, { ...row, ...(flow.before as object) } as Row]
  for (const [name, field] of Object.entries(FIELDS)) {
    shown[`old${name}`] = before[field]
    shown[`change${name}`] = changes[field]
  }
  for (const [name, field] of Object.entries(PLACE)) shown[name] = before[field]
  return shown
}

export const accounts: Family = (api) => {
  const account = { kind: 'account' as const, scope: accountOwner, map: withOrderLines }
  const list = { ...account, search, filters, match: ['acctParentId', 'province', 'city', 'district', 'dotGrade', 'collectFlag'] }
  const save = (path: string | string[], check: SaveOptions['check'], after?: SaveOptions['after']) =>
    api.save(path, { ...account, check, ...(after && { after }) })

  for (const family of ['/qz/accounts', '/qz/kaAccounts']) {
    api.list(`${family}/queryAllAcctPage`, list)
    api.one(`${family}/queryById`, { ...account, map: withRequest })
    save(`${family}/updateDot`, update)
    api.get(`${family}/validPostnType`, needsApproval)
    api.get(`${family}/createDotDisableApproval`, disable)
    api.get(`${family}/queryMapList`, (call) => mapList(select(list, call), call))
  }
  save('/qz/accounts/insertDot', insert('Store', 'Dealer'), askForNew)
  save('/qz/kaAccounts/insertKAStore', insert('KAStore', 'KA'), askForNew)
  api.list(['/qz/kaAccounts/queryDirectByExamplePage', '/qz/kaAccounts/queryDirectAll'], {
    ...list,
    where: ({ acctType }) => acctType === 'KAStore',
  })

  api.list('/mobile/pick/queryAccnt', {
    ...account,
    search,
    filters: {
      ...filters,
      // An account cannot lie below itself.
      parAccntFilterFlag: (row, _value, { params }) => row.id !== params.id && row.acctParentId !== params.id,
    },
    map: (row, { store }) => ({
      ...row, contactId: store.find('contact', ({ acctId }) => acctId === row.id)?.id, contactName: row.fstContactName,
      salesMan: row.primaryPostnEmpName, orgName: row.orgName ?? row.primaryOrgName,
    }),
  })
  api.list('/qz/picker/queryDealer', {
    ...account,
    search,
    where: (row, { params }) => row.acctType === (params.acctType || 'Dealer'),
    map: (row) => ({ ...row, acctId: row.id, agency: row.orgName }),
  })
}

/** Makes a record complete: the name of its parent is the parent's to say. */
function complete(row: Row, { store }: Call, parentType: unknown): void {
  if (!row.acctName) refuse('请填写网点名称')
  const parent = store.get('account', row.acctParentId)
  if (parent?.acctType !== parentType) refuse(parentType === 'KA' ? '请选择KA客户' : '请选择经销商')
  Object.assign(row, { acctParentCode: parent!.acctCode, acctParentName: parent!.acctName })
}

/** Code, status and the right to edit are the server's to give. A record that is sent again stays one. */
const insert = (acctType: string, parentType: string) => (row: Row, call: Call, old?: Row) => {
  if (old && old.acctStatus !== 'NEW') refuse('该网点已存在')
  complete(row, call, parentType)
  Object.assign(row, {
    acctType,
    acctCode: old?.acctCode ?? `W${200_000 + call.store.list('account').length}`,
    acctStatus: 'NEW',
    auditFlag: 'Y',
  })
}

/** A new outlet is at work once somebody has agreed to it; one that was refused comes again with its next change. */
function askForNew(row: Row, call: Call, old?: Row): void {
  if (runningFlow(call.store, row.id, 'newOutlet')) renewFlow(row, call, old, 'newOutlet')
  else submitForApproval('newOutlet', `新建网点：${String(row.acctName)}`, row.id, call)
}

const CLOSED: Record<string, string> = { BA: '正在审批中！', INACTIVE: '该网点已申请停用', N: '该网点是无效网点' }

/** Refuses unless the user himself looks after the account and nothing else is under way with it. */
function checkEditable(row: Row, { store, user }: Call): void {
  const isMine = user.emp_type !== 'OUTER_EMP' && inScope(store, user, 'my', accountOwner)(row)
  if (!isMine || row.auditFlag !== 'Y') refuse('您没有权限修改该网点')
  const reason = entry(CLOSED, row.acctStatus)
  if (reason) refuse(reason)
}

/** What an update leaves alone: the server's own marks, and the position, which has a road of its own. */
const KEPT = [
  'acctType', 'acctCode', 'acctStatus', 'auditFlag', 'visitedCount', 'mainAddrId',
  'lng', 'lat', 'locateAddr', 'tempLng', 'tempLat', 'tempLocateAddr',
]
const APPROVED = ['acctName', 'province', 'city', 'district', 'address']

/** Changes of name and address by field salesmen take effect after approval. */
const needsApproval = ({ user }: Pick<Call, 'user'>) => user.positionType === 'POSTN_SALESMAN'

function update(row: Row, call: Call, old?: Row): void {
  if (!old) return refuse('该网点不存在')
  checkEditable(old, call)
  for (const field of KEPT) row[field] = old[field]
  complete(row, call, row.acctType === 'KAStore' ? 'KA' : 'Dealer')
  if (old.acctStatus === 'NEW') return askForNew(row, call, old)
  const changed = APPROVED.filter((field) => row[field] !== old[field])
  if (!changed.length || !needsApproval(call)) return
  const changes = { ...Object.fromEntries(changed.map((field) => [field, row[field]])), acctStatus: old.acctStatus }
  submitForApproval('store', `网点资料变更：${String(old.acctName)}`, old.id, call, { changes })
  for (const field of changed) row[field] = old[field]
  row.acctStatus = 'BA'
}

function disable(call: Call): void {
  const { store, params } = call
  const row = store.get('account', params.recordId) ?? refuse('该网点不存在')
  checkEditable(row, call)
  if (row.acctStatus !== 'Y') refuse('只能停用合作中的网点')
  store.transaction(() => {
    submitForApproval('closing', `网点停用：${String(row.acctName)}`, row.id, call)
    store.update('account', row.id, { acctStatus: 'INACTIVE' })
  })
}

/** As many outlets as a map can show one by one. */
const FEW = 100

/** Outlets of a district one by one; of a city their number by district, and themselves when they are few. */
function mapList(rows: Row[], { params }: Call) {
  const total = rows.filter(({ lng, lat }) => lng && lat).map(({ lng, lat, acctName }) => ({ lng, lat, acctName }))
  if (params.district) return beside({ total })
  const counts = new Map<unknown, number>()
  for (const { district } of rows) counts.set(district, (counts.get(district) ?? 0) + 1)
  const disNum = [...counts].map(([district, districtNum]) => ({ district, districtNum }))
  return beside(rows.length > FEW ? { disNum } : { total, disNum })
}

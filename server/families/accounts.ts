import { refuse } from '../envelope.ts'
import type { Call, Family } from '../family.ts'
import type { Row } from '../store.ts'

/** A dealer-side user sees his own dealer and its outlets. */
export const accountOwner = { dealer: ['acctParentId', 'id'] }

const search = ['acctName', 'acctCode', 'address', 'fstContactName', 'fstContactPhone']

const filters = {
  // 'dot' asks for outlets of either kind.
  acctType: (row: Row, value: string) => (value === 'dot' ? String(row.acctType).endsWith('Store') : row.acctType === value),
  // Screens that offer accounts for a new visit or order ask for 'N': those not closed to business.
  acctStatus: (row: Row, value: string) =>
    value === 'N' ? !['N', 'INACTIVE'].includes(String(row.acctStatus)) : row.acctStatus === value,
}

export const accounts: Family = (api) => {
  const account = { kind: 'account', scope: accountOwner }
  const list = { ...account, search, filters, match: ['acctParentId', 'province', 'city', 'district', 'dotGrade', 'collectFlag'] }

  for (const family of ['/qz/accounts', '/qz/kaAccounts']) {
    api.list(`${family}/queryAllAcctPage`, list)
    api.one(`${family}/queryById`, account)
    api.save([`${family}/insertDot`, `${family}/insertKAStore`, `${family}/updateDot`], { ...account, check })
  }

  api.list('/mobile/pick/queryAccnt', {
    ...account,
    search,
    filters: {
      ...filters,
      // An account cannot lie below itself.
      parAccntFilterFlag: (row, _value, { params }) => row.id !== params.id && row.acctParentId !== params.id,
    },
    map: (row) => ({ ...row, contactName: row.fstContactName }),
  })
  api.list('/qz/picker/queryDealer', {
    ...account,
    search,
    where: (row, { params }) => row.acctType === (params.acctType || 'Dealer'),
    map: (row) => ({ ...row, acctId: row.id, agency: row.orgName }),
  })
}

/** Code, status and the right to edit are the server's to give. */
function check(row: Row, { store }: Call, old?: Row): void {
  if (!row.acctName) refuse('请填写网点名称')
  row.acctCode = old?.acctCode ?? `W${200_000 + store.list('account').length}`
  row.acctStatus = old?.acctStatus ?? 'NEW'
  row.auditFlag = old?.auditFlag ?? 'Y'
  const parent = store.get('account', row.acctParentId)
  if (parent) Object.assign(row, { acctParentCode: parent.acctCode, acctParentName: parent.acctName })
}

import type { Family } from '../family.ts'

const owner = { dealer: ['id', 'acctParentId'] }

export const accounts: Family = (api) => {
  for (const family of ['/qz/accounts', '/qz/kaAccounts']) {
    api.list(`${family}/queryAllAcctPage`, {
      kind: 'account',
      match: ['acctType', 'acctStatus', 'acctParentId', 'province', 'city', 'district', 'dotGrade'],
      search: ['acctName', 'acctCode', 'address', 'fstContactName', 'fstContactPhone'],
      scope: owner,
    })
    api.one(`${family}/queryById`, { kind: 'account', scope: owner })
  }
}

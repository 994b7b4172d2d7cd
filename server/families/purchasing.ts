import type { Family } from '../family.ts'

// What a dealer orders from the firm, and where it is delivered.

export const purchasing: Family = (api) => {
  // The addresses of the signed-in dealer, whatever the parameters say.
  api.list('/dms/pick/queryByAccntIdPage', {
    kind: 'acctAddress', where: ({ acctId }, { user }) => Boolean(user.acctId) && acctId === user.acctId, search: ['addressName', 'detailAddress'], sort: 'id',
  })
}

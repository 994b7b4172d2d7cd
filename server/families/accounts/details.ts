/*
 * Answers who looks after an account and which visits with photos took place there. Both start
 * from the account, which `accountOf` hands out just to those who can reach it; without an
 * account, visits are chosen by day and organisation instead. The visit page then joins each
 * chosen visit with its sign-ins, images, account and employee. Nothing is written here.
 */
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { addressOf } from '../../photos.ts'
import { accountOwner, orgsBelow } from '../../scope.ts'
import { page, reaches } from '../../selection.ts'
import { positionsOf } from '../../session.ts'
import { signs } from '../../signs.ts'
import type { Row } from '../../store.ts'

// What the details of an account show of the firm's work with it, beside what was collected there.

export const details: Family = (api) => {
  api.get('/qz/kaMembers/getAcctMembers', (call) => beside({ rows: members(call) }))
  api.get('/mobile/QzReport/queryVisitImagePage', (call) => page(visitsWithPhotos(call), {}, call))
}

/**
 * Gives the account or refuses, so callers need no null check. Unknown and unreachable accounts
 * get the same message.
 */
function accountOf(call: Call): Row {
  const account = call.store.get('account', call.params.acctId)
  return account && reaches(accountOwner, call)(account) ? account : refuse('该网点不存在或无权查看')
}

/** Who looks after an account, and those above him in his region. */
function members(call: Call): object[] {
  const { store } = call
  const found = []
  // Climbs from the account's position through `parentId` until no position is found, so the
  // nearest comes first. The parents must not form a circle, or the loop would not end. An account
  // without a known position gives an empty list.
  for (let postn = store.get('postn', accountOf(call).postnId); postn; postn = store.get('postn', postn.parentId)) {
    const { id, postnName, positionType: postntype, orgId } = postn
    // Someone may hold several positions, so the whole list is searched. A vacant position still
    // appears, without an `empName`.
    const emp = store.find('emp', (row) => positionsOf(row).includes(id))
    found.push({ id, postnName, postntype, empName: emp?.name, orgName: store.get('org', orgId)?.name })
  }
  return found
}

/** The visits of an account, or without one those of a day in an organisation. */
function chosenVisits(call: Call): Row[] {
  const { store, params } = call
  const { schedule, orgId, ownerId, visitType, securityModel } = params
  // With an account the day, organisation, owner and type are not looked at: its whole history
  // comes, and the right to the account is what decides.
  if (params.acctId) {
    const { id } = accountOf(call)
    return store.list('visit').filter((visit) => visit.acctId === id)
  }
  // Without an `orgId` the user's own organisation is taken. This bounds the place; `isSeen`
  // separately bounds whose visits he gets to see.
  const orgs = orgsBelow(store, orgId || call.user.org_id)
  const isSeen = reaches(true, call, securityModel)
  return store.list('visit').filter(
    (visit) =>
      visit.schedule === schedule && orgs.has(String(visit.orgId)) && isSeen(visit) &&
      (!ownerId || visit.createdBy === ownerId) && (!visitType || visit.visitType === visitType),
  )
}

function visitsWithPhotos(call: Call): Row[] {
  const { store } = call
  const isBegun = ({ status }: Row) => status !== 'notVisit'
  // Taken from the whole store, not from the chosen visits, because `visitCount` tells how many
  // the same person began that day. If he began five and one is shown, it says 5.
  const all = store.list('visit').filter(isBegun)
  return chosenVisits(call)
    .filter(isBegun)
    .map(({ id, visitType, schedule, createdBy, postnId, acctId }) => {
      // Photos hang on the data collected during a visit, not on the visit itself, so the way goes
      // from the visit to its `visitData` ids and from there to the images.
      const values = new Set(store.list('visitData').filter(({ visitId }) => visitId === id).map((row) => row.id))
      const { signIn, signOut } = signs(store, id)
      const photos = store.list('image').filter(({ parentid }) => values.has(String(parentid)))
      // A visit whose account is gone is still listed, with an empty address and no code or name.
      const { acctCode, acctName, province = '', city = '', district = '', address = '' } = store.get('account', acctId) ?? ({} as Row)
      return {
        id, visitType, schedule, acctCode, acctName, address: `${province}${city}${district}${address}`, startTime: signIn?.signDate, endTime: signOut?.signDate,
        ownerName: store.get('emp', createdBy)?.name, postnName: store.get('postn', postnId)?.postnName,
        visitCount: all.filter((other) => other.createdBy === createdBy && other.schedule === schedule).length,
        visitImagesList: photos.map(({ id, url }) => ({ id, url: addressOf(url, call) })),
      }
    })
    .reverse()
}

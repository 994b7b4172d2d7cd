/*
 * Lists, adds and removes follow-ups on accounts, opportunities, clues and services. One rule,
 * isFollowedUp, decides access for both reading and writing, by looking up the records whose ids
 * the follow-up carries.
 */
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { accountOwner } from '../../scope.ts'
import { reaches } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { served } from '../together/service.ts'

/** What can be followed up, by the field that holds its id. */
const OWNERS = { accntId: 'account', optyId: 'opty', clueId: 'clue', serviceId: undefined } as const
const fields = Object.keys(OWNERS) as (keyof typeof OWNERS)[]

/** Follow-ups are seen and written by those who see the record itself. */
export const isFollowedUp = (row: Row, call: Call): boolean =>
  (served(row.serviceId, call)?.isSeen ?? true) &&
  fields.every((field) => {
    // A serviceId has no kind and is passed over here, since served has already judged it above.
    // Every other record that is found must be within reach, not just one of them.
    const kind = OWNERS[field]
    const owner = kind && call.store.get(kind, row[field])
    return !owner || reaches(kind === 'account' ? accountOwner : true, call)(owner)
  })

export const followUps: Family = (api) => {
  api.all('/mobile/flowUp/queryFlowUpList', {
    kind: 'flowUp',
    match: fields,
    // At least one id has to be asked for; otherwise the list stays empty.
    where: (row, call) => fields.some((name) => call.params[name]) && isFollowedUp(row, call),
    sort: '-dt',
    map: (row, { store }) => ({ ...row, empId: row.createdBy, emp: store.get('emp', row.createdBy)?.name }),
  })
  api.save('/mobile/flowUp/insert', {
    kind: 'flowUp',
    check(row, call) {
      if (!row.description) refuse('请填写跟进内容')
      if (!isFollowedUp(row, call)) refuse('无权跟进该记录')
    },
  })
  // Rows marked Y in is_System are refused; void drops the value of the condition.
  api.remove('/mobile/flowUp/deleteById', { kind: 'flowUp', check: (row) => void (row.is_System === 'Y' && refuse('系统记录不能删除')) })
}

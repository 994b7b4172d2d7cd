// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import type { Call } from './call.ts'
import { Clock } from './clock.ts'
import { save, type SaveOptions } from './saving.ts'
import type { User } from './scope.ts'
import { Store, type Row } from './store.ts'
import { change } from './versions.ts'

/**
 * The scope lets everybody at the record, so a refusal in these tests comes from the versions and
 * not from missing rights.
 */
const TASK: SaveOptions = { kind: 'serviceReg', scope: () => true, status: 'status' }
const at = (id: string) => ({ id, postn_id: `P-${id}`, org_id: 'O1' }) as User

let call: Call
/** Saves as a user, some minutes after what was done before. */
function saves(user: string, task: object): Row {
  // Times are compared with a strict `>`, so two saves at the same time would not count as one
  // after the other.
  call.clock.offset += 120_000
  return save({ id: 'T', ...task } as Row, TASK, { ...call, user: at(user) })
}
beforeEach(() => void (call = { store: new Store(':memory:'), clock: new Clock(), user: at('U1') } as Call))

test("nobody writes an old copy over somebody else's change, also not after a small change of his own", () => {
  const first = saves('U1', { text: '一' })
  const second = saves('U2', { ...first, text: '二' })
  expect(() => saves('U1', { ...first, text: '旧' })).toThrow('已被他人修改')
  call.clock.offset += 120_000
  // This moves only the entry of U1 in the trace. The entry of U2 stays and is still later than
  // `first`, so the old copy is refused as before.
  change('serviceReg', 'T', { status: 'Process' }, call)
  expect(() => saves('U1', { ...first, text: '旧' })).toThrow('已被他人修改')
  // Without `lastUpdated` there is no copy to be outdated: the status is written and the text of
  // U2 stays.
  expect(saves('U1', { status: 'Test' })).toMatchObject({ text: '二', status: 'Test' })
  expect(() => saves('U2', second)).toThrow('已被他人修改')
})

test('his own two devices may both save, and what was deleted stays so', () => {
  const first = saves('U1', { text: '一' })
  saves('U1', { ...first, text: '二' })
  // `first` is older than the second save, but entries of the same user are skipped in the
  // comparison.
  expect(saves('U1', { ...first, text: '三' })).toMatchObject({ text: '三' })
  // Removing the record leaves its trace, by which a deleted record is told from a new one.
  call.store.remove('serviceReg', 'T')
  expect(() => saves('U1', first)).toThrow('已被删除')
})

test('a copy from before a decision says nothing about the status, one from after it does', () => {
  const first = saves('U1', { status: 'New' })
  call.clock.offset += 120_000
  const decided = change('serviceReg', 'T', { status: 'Process' }, call, true)!
  // `first` is older than the decision, so its status New is dropped while its text is kept.
  expect(saves('U1', { ...first, text: '补充' })).toMatchObject({ status: 'Process', text: '补充' })
  // This copy is exactly as old as the decision, not older, so its status counts.
  expect(saves('U1', { ...decided, status: 'Closed' })).toMatchObject({ status: 'Closed' })
})

/*
 * Keeps two sorts of record under the one kind agreement, told apart by agrCategory: contracts
 * have one, dealers' agreements do not. That field decides both which checks a row must pass on
 * saving and who may use it. Products and demands are stored together as agreementItem, told apart
 * by type, and take their access from the agreement they point to.
 */
import { renewFlow, submitToChosen } from '../../approvals.ts'
import { entry } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { follows, mayChange } from '../../rights.ts'
import { save } from '../../saving.ts'
import { accountOwner } from '../../scope.ts'
import { reaches } from '../../selection.ts'
import type { Row } from '../../store.ts'

const OF_DEALER = follows('account', 'accntId', accountOwner)

/** What belongs to its salesman, while whoever wrote it keeps it. */
export const ofSalesman = (row: Row, call: Call, asked = ''): boolean => row.createdBy === call.user.id || reaches(true, call, asked)(row)

/** So it is with contracts; a dealer's agreements are for those who see him. */
const mayUse = (row: Row, call: Call, asked = ''): boolean => (row.agrCategory ? ofSalesman(row, call, asked) : mayChange(row, OF_DEALER, call))
/**
 * Leaves asked empty for work on a single record; the list calls mayUse itself to pass the
 * security of the request.
 */
const scope = (row: Row, call: Call) => mayUse(row, call)

/** Phones ask for a category by its text or by its code. */
const CODES: Record<string, string> = { 国内合同: 'DomesticAgr', 国际合同: 'InternationalAgr' }
/**
 * Anything that is not a known text comes back unchanged. That lets codes through, but unknown
 * words too, so complete checks the result against CODES.
 */
const codeOf = (category: string) => entry(CODES, category) ?? category

function complete(row: Row, { store }: Call): void {
  if (!row.agrNumber) refuse('请输入合同编号')
  // A dealer's agreement needs only its number and dealer, and leaves here before the checks for
  // contracts.
  if (!row.agrCategory) return void (row.accntId || refuse('请选择经销商'))
  // Stored as a code, whichever form was sent, because the list compares codes.
  row.agrCategory = codeOf(String(row.agrCategory))
  if (!Object.values(CODES).includes(String(row.agrCategory))) refuse('合同类别无效')
  if (!store.get('account', row.accntId)) refuse('请选择客户')
  if (!store.get('postn', row.postnId)) refuse('请选择业务员')
}

const CONTRACT = {
  kind: 'agreement' as const, scope, isHandedOn: true as const, choosesOrg: true as const, status: 'status', check: complete, after: renewFlow,
}
const lines = { kind: 'agreementItem' as const, field: 'items', head: 'agrId' }

export const agreements: Family = (api) => {
  api.list('/mobile/agreement/queryByExamplePage', {
    kind: 'agreement',
    match: ['accntId'],
    search: ['agrNumber', 'acctName', 'fstName', 'acctAgencyName'],
    // Empty text stands for no category on both sides, so a request without one finds dealers'
    // agreements only. Asking for 国内合同 or for DomesticAgr compares with the same code.
    where: (row, call) => (row.agrCategory ?? '') === codeOf(call.params.agrCategory ?? '') && mayUse(row, call, call.params.security),
  })
  api.one('/mobile/agreement/queryAgreementById', { kind: 'agreement', scope })
  api.save('/mobile/agreement/upsert', CONTRACT)
  // Saving goes through CONTRACT here as well, so a contract sent for approval meets the same
  // checks as one from upsert.
  api.post('/mobile/agreement/agrCommit', (call) =>
    submitToChosen('agreement', call, ({ agrNumber }) => `合同审批：${String(agrNumber)}`, (sent) => save(sent, CONTRACT, call)))
  api.remove('/mobile/agreement/deleteById', { kind: 'agreement', scope, lines })

  const items = { kind: lines.kind, scope: follows('agreement', 'agrId', scope) }
  for (const type of ['agrDetail', 'agrDemand']) {
    api.list(`/mobile/${type}/queryByExamplePage`, {
      kind: lines.kind, where: (row, call) => row.type === type && row.agrId === call.params.agrId && items.scope(row, call), sort: 'created',
    })
    api.save(`/mobile/${type}/upsert`, {
      ...items,
      check(row, { store }) {
        if (!store.get('agreement', row.agrId)) refuse('合同不存在')
        if (type === 'agrDetail' && !row.prodName) refuse('请选择产品名称')
        // The path sets the type, whatever the phone sent, and the lists above rely on it to keep
        // the two apart.
        row.type = type
      },
    })
    api.remove(`/mobile/${type}/deleteById`, items)
  }
}

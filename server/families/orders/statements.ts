import { recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { bare, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { cents } from '../../goods.ts'
import { page, reaches } from '../../selection.ts'
import { nameOf } from '../../seed/valueLists.ts'
import type { Row } from '../../store.ts'
import { change } from '../../versions.ts'

// What a dealer and the firm agree on each month: what the firm pays for activities, and what the dealer owes.

type Kind = 'costStatement' | 'financeStatement'
const OWNER = { dealer: ['acctId'] }

/** Ambient and fresh goods are settled apart; what is owed is one sum. */
export const isOwnStatement = (row: Row, call: Call): boolean => reaches(OWNER, call)(row) && (!row.marketingCenter || row.marketingCenter === call.user.marketingCenter)

const statementOf = (kind: Kind, id: unknown, call: Call): Row => {
  const row = call.store.get(kind, id)
  return row && isOwnStatement(row, call) ? row : refuse('对账单不存在或无权查看')
}

/** The dealer agrees, or tells what is wrong; `more` is what a rejection says. */
function decide(kind: Kind, call: Call, more: (sent: Row, old: Row) => object): Row {
  const { body: sent, store, clock } = call
  const old = statementOf(kind, sent.id, call)
  const status = String(sent.status)
  if (!['Confirmed', 'Rejected'].includes(status)) refuse('状态不正确')
  if (old.status !== 'To Confirm') refuse('该对账单已被确认')
  return store.transaction(() => {
    const reason = status === 'Rejected' ? more(sent, old) : {}
    return change(kind, old.id, { ...reason, status, confirmDate: clock.text() }, call)!
  })
}

/** Verdicts on single lines, and what is missing beside them. */
function costDifferences(sent: Row, old: Row, { store }: Call): object {
  for (const { id, iswrong, differenceAmount, differenceReason } of recordsIn(sent.costSummaryItemList)) {
    if (store.get('costStatementItem', id)?.headId !== old.id) refuse('明细行属于其他单据')
    store.update('costStatementItem', id, { iswrong, differenceAmount: cents(Number(differenceAmount) || 0), differenceReason: differenceReason ?? '' })
  }
  return { differenceAmount: cents(Number(sent.differenceAmount) || 0), otherReason: sent.otherReason ?? '' }
}

function financeDifference(sent: Row, old: Row): object {
  const agreed = Number(sent.shouleLoad)
  if (Number.isNaN(agreed)) refuse('请输入正确的金额')
  return { shouleLoad: sent.shouleLoad, differenceAmount: cents(Number(old.loanDenomination) - agreed), reasonList: recordsIn(sent.reasonList) }
}

/** What must hold before statements are signed. */
function checkSignable(kind: Kind, ids: unknown[], call: Call): Row[] {
  const rows = ids.map((id) => statementOf(kind, id, call))
  if (!rows.length) refuse('请选择对账单')
  if (rows.some(({ status }) => ['New', 'In Process', 'To Confirm'].includes(String(status)))) refuse('请先确认对账单')
  if (rows.some(({ signStatus }) => signStatus !== 'New')) refuse('该对账单已被签署')
  return rows
}

/** Sends the user to the page on which he signs. */
function askSignature(kind: Kind, ids: unknown[], call: Call): object {
  const rows = checkSignable(kind, ids, call)
  const query = new URLSearchParams({ kind, ids: rows.map(({ id }) => id).join() })
  return { operateUrl: `${call.request.protocol}://${call.request.headers.host}/action/sign/page?${query.toString()}` }
}

const escaped = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** The page of the signing service, which stands elsewhere in real life. */
function signingPage(call: Call, content: string) {
  call.reply.type('text/html; charset=utf-8')
    .header('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'self'")
  return bare(`<!doctype html><html lang="zh"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>电子签署</title>
<style>body{margin:0;padding:24px;font:16px/1.6 sans-serif;color:#16202b}button{width:100%;min-height:52px;border:0;border-radius:8px;background:#0b62b0;color:#fff;font:inherit}</style>
<h1>电子签署</h1>${content}</html>`)
}

const toSign = (call: Call): [Kind, string[]] => [
  call.params.kind === 'financeStatement' ? 'financeStatement' : 'costStatement', (call.params.ids ?? '').split(',').filter(Boolean),
]

const signedPage = (call: Call) => signingPage(call, `<p>${nameOf('SIGN_STATUS', 'Confirmed')}。您可以返回列表。</p>`)

/** The page is asked for again by a step back, and sent again where its answer was lost. */
const isDone = (kind: Kind, ids: string[], call: Call) => ids.length > 0 && ids.every((id) => statementOf(kind, id, call).signStatus !== 'New')

function showSigning(call: Call) {
  const [kind, ids] = toSign(call)
  if (isDone(kind, ids, call)) return signedPage(call)
  const list = checkSignable(kind, ids, call).map((row) => `<li>${escaped(row.costConfirmCode ?? row.customerStatementCode)}（${escaped(row.accountMonth)}）</li>`)
  return signingPage(call, `<p>${escaped(call.user.acctName)}</p><ul>${list.join('')}</ul><form method="post"><button>同意并签署</button></form>`)
}

function sign(call: Call) {
  const { store, user, clock } = call
  const [kind, ids] = toSign(call)
  if (isDone(kind, ids, call)) return signedPage(call)
  const rows = checkSignable(kind, ids, call)
  store.transaction(() => {
    for (const { id } of rows) change(kind, id, { signStatus: 'Confirmed', signatory: user.name, signDate: clock.text().slice(0, 16) }, call)
  })
  return signedPage(call)
}

const SUMS = ['deliveryAmount', 'receiptAmount', 'discountAmount']

/** The lines of a statement in the order of their days. */
const linesOf = (kind: Kind, call: Call): Row[] => {
  const { id } = statementOf(kind, call.params.headId, call)
  return call.store.list(`${kind}Item`).filter(({ headId }) => headId === id)
}

export const statements: Family = (api) => {
  const list = { where: isOwnStatement, match: ['status', 'accountMonth'], sort: '-lastUpdated' }
  api.list('/dmsapp/costSummary/queryByExamplePage', { ...list, kind: 'costStatement', search: ['costConfirmCode', 'accountMonth'] })
  api.get('/dmsapp/costSummaryItem/queryItemGroupByCodePage', (call) => page(linesOf('costStatement', call), {}, call))
  api.post('/dmsapp/costSummary/Confirmed', (call) => decide('costStatement', call, (sent, old) => costDifferences(sent, old, call)))
  api.together('/dmsapp/costSummary/freshSign', (rows, call) => askSignature('costStatement', rows.map(({ id }) => id), call))
  api.post('/dmsapp/costSummary/normalSign', (call) => askSignature('costStatement', [call.body.id], call))

  api.list('/dms/accountStatement/queryByExamplePage', { ...list, kind: 'financeStatement', search: ['customerStatementCode', 'accountMonth'] })
  api.get('/dms/accountStatementItem/queryAccountWithAmount', (call) => page(linesOf('financeStatement', call), {}, call))
  api.get('/dms/accountStatementItem/queryAccountWithAmounts', (call) => {
    const lines = linesOf('financeStatement', call)
    return Object.fromEntries(SUMS.map((field) => [field, cents(lines.reduce((total, line) => total + (Number(line[field]) || 0), 0))]))
  })
  api.get('/dms/accountStatementReason/queryAll', (call) => statementOf('financeStatement', call.params.headId, call).reasonList ?? [])
  api.post('/dms/accountStatement/Confirmed', (call) => decide('financeStatement', call, financeDifference))
  api.post('/dms/accountStatement/sign', (call) => askSignature('financeStatement', [call.body.id], call))

  api.get('/sign/page', showSigning)
  api.post('/sign/page', sign)
}

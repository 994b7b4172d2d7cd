/*
 * Stores credit applications and their guarantors, and ties each application to an approval flow.
 * A save either marks the application or, with opFlag set to commit, sends it for approval, and
 * the server works out the resulting state itself. Guarantors are saved, listed and removed
 * separately and take their access from the application named in headId.
 */
import { renewFlow, runningFlow, submitForApproval } from '../../approvals.ts'
import { date } from '../../clock.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { follows } from '../../rights.ts'
import type { Row } from '../../store.ts'

const REQUIRED = { accntName: '客户名称必填', phoneNum: '手机号必填', applyAmount: '申请金额必填', certNum: '证件号必填' }
const OF_GUARANTOR = { name: '名称必填', phone: '手机号必填', certType: '证件类型必填', certNum: '证件号必填' }

/**
 * Stops at the first missing field, so the order of the entries decides which message is shown.
 * Empty text counts as missing.
 */
function complete(row: Row, required: Record<string, string>): void {
  for (const [field, text] of Object.entries(required)) if (!row[field]) refuse(text)
}

/** Guarantors belong to an application. */
export const OF_APPLICATION = follows('creditApply', 'headId', true)

/** Applications for the check of a customer's credit. Guarantors may come before the application that they belong to. */
export const credit: Family = (api) => {
  api.list('/mobile/CreditApply/getInfo', {
    kind: 'creditApply',
    scope: true,
    search: ['accntName', 'phoneNum'],
    filters: {
      accntName: (row, text) => String(row.accntName).includes(text),
      phoneNum: (row, text) => String(row.phoneNum).includes(text),
      // Amounts may be stored as text, where '100' would sort before '20', so both sides are made
      // numbers first.
      amoutStart: (row, least) => Number(row.applyAmount) >= Number(least),
      amoutEnd: (row, most) => Number(row.applyAmount) <= Number(most),
      applyStartDt: (row, from) => String(row.applyDt) >= from,
      applyEndDt: (row, to) => String(row.applyDt) <= to,
    },
  })
  api.save('/mobile/CreditApply/commit', {
    kind: 'creditApply',
    scope: true,
    check(row, call, old) {
      complete(row, REQUIRED)
      const isCheck = row.opFlag === 'commit'
      // opFlag is an instruction and not part of the record, so it is dropped once isCheck has
      // read it.
      delete row.opFlag
      // Has to be known before the state is set: while a flow runs, even a plain save keeps
      // isApply at 查询中.
      const isWaiting = Boolean(runningFlow(call.store, row.id))
      // How far it has come is not for phones to say. What was decided holds for what was looked at then.
      Object.assign(row, {
        applyDt: old?.applyDt ?? date(call.clock.now()),
        isApply: isCheck || isWaiting ? '查询中' : '',
        isMark: isCheck ? (old?.isMark ?? '') : '已打分',
      })
      // A running flow is renewed even when opFlag asks for a commit, so a second one is not
      // started beside it.
      if (isWaiting) renewFlow(row, call, old)
      else if (isCheck) submitForApproval('credit', `信用申请：${String(row.accntName)}`, row.id, call)
    },
  })

  const guarantor = { kind: 'bondsman' as const, scope: OF_APPLICATION }
  api.all('/mobile/CreditApply/getBondsmanList', {
    kind: guarantor.kind, where: (row, call) => row.headId === call.params.headId && guarantor.scope(row, call), sort: 'created',
  })
  api.save('/mobile/CreditApply/addBondsman', {
    ...guarantor,
    check(row) {
      // Only the presence of headId is checked, not the application itself, which may still be to
      // come.
      if (!row.headId) refuse('申请不存在')
      complete(row, OF_GUARANTOR)
    },
  })
  api.remove('/mobile/CreditApply/delBondsmanById', guarantor)
}

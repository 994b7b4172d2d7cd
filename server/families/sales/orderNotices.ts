import { entry, recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { follows } from '../../rights.ts'
import { linesOf, newId, nextNumber, saveWhole, type DocumentOptions } from '../../saving.ts'
import type { Row } from '../../store.ts'
import { change } from '../../versions.ts'
import { ofSalesman } from './agreements.ts'

/** The kinds of notices by their codes. Lists are asked for by the texts, and show them. */
const KINDS: Record<string, string> = { 'Domestic Order': '国内下单通知书', 'International Order': '国际下单通知书' }
const scope = (row: Row, call: Call) => ofSalesman(row, call)
const isCommitted = (notice: Row | undefined) => notice?.orderStatus === 'Committed'
const open = (notice: Row | undefined) => void (isCommitted(notice) && refuse('下单通知书已提交'))

const NOTICE: DocumentOptions = {
  kind: 'orderNotice',
  scope,
  isHandedOn: true,
  lines: { kind: 'orderNoticeItem', field: 'prodList', head: 'orderId' },
  check(row, call, old) {
    open(old)
    if (!entry(KINDS, row.orderNoticeType)) refuse('下单通知书类型无效')
    if (!row.contractCode) refuse('请填写合同编号')
    if (!row.saleMenName) refuse('请选择业务员')
    row.orderNoticeId ||= nextNumber('XD', 'orderNotice', 'orderNoticeId', call)
  },
}

function saveNotice(call: Call, orderStatus: string): Row {
  if (!recordsIn(call.body.prodList).length) refuse('请添加产品')
  return saveWhole({ ...call.body, orderStatus }, NOTICE, call)
}

/** What a contract says of its goods, as a notice puts it. */
const fromContract = ({ prodId, prodName, spec, buildNum, area, prodDesc }: Row) => ({
  id: newId(), prodId, prodName, specs: spec ?? '', ridgepoleNum: buildNum ?? '', area: area ?? '', prodComments: prodDesc ?? '',
})

export const orderNotices: Family = (api) => {
  api.list('/mobile/orderNotice/queryByExamplePage', {
    kind: 'orderNotice',
    search: ['acctName', 'contractCode', 'orderNoticeId'],
    where: (row, call) => entry(KINDS, row.orderNoticeType) === call.params.orderNoticeType && ofSalesman(row, call, call.params.security),
    map: (row, { store }) => ({ ...row, orderNoticeType: entry(KINDS, row.orderNoticeType), prodList: linesOf(store, NOTICE.lines, row.id) }),
  })
  api.post('/mobile/orderNotice/upsert', (call) => saveNotice(call, 'New'))
  api.post('/mobile/orderNotice/orderCommitUpdate', (call) => saveNotice(call, 'Committed'))
  api.remove('/mobile/orderNotice/deleteById', { ...NOTICE, check: open })

  /** A change of a line is one of its notice: old copies of that have the line as it was. */
  const ofNotice = ({ orderId }: Row, call: Call) => {
    open(call.store.get('orderNotice', orderId))
    change('orderNotice', String(orderId), {}, call)
  }
  const lines = { kind: NOTICE.lines.kind, scope: follows('orderNotice', 'orderId', scope) }
  api.save('/mobile/orderNoticeProd/update', {
    ...lines,
    check(line, call) {
      if (!call.store.get('orderNotice', line.orderId)) refuse('下单通知书不存在')
      ofNotice(line, call)
    },
  })
  api.remove('/mobile/orderNoticeProd/deleteById', { ...lines, check: ofNotice })
  api.get('/mobile/orderNoticeProd/contractCodeQueryProd', (call) => {
    const { contractCode, agrCategoy } = call.params
    const contract = call.store.find('agreement', (row) => row.agrNumber === contractCode && row.agrCategory === agrCategoy && ofSalesman(row, call))
    return contract ? call.store.list('agreementItem').filter(({ agrId, type }) => agrId === contract.id && type === 'agrDetail').map(fromContract) : []
  })
}

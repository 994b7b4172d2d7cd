import type { PageFor } from '@/app/pages'
import { createStack, type PageStack } from '@/app/stack'
import type { Line } from '@/components/rowLines'
import type { Action } from '@/forms/actions'
import { passes, type Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import { photosArrived } from '@/photos/unsent'
import { holdsPage, runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { spliceOne } from '@/services/page'
import type { Filtered } from './filtered'
import { REMOVE, SAVE, type ModuleRecord } from './module'

export type SubRecord = ModuleRecord

/**
 * Records that belong to the one that is open, such as its addresses. A tab of it lists them, and they are
 * edited on a page inside the tab:
 *
 *     const titles: SubRecords<BillTitle> = {
 *       add: '添加开票信息', item: 'html/dealer/bill.item', path: '/mobile/accntBillInfo',
 *       lines: (row) => [row.invoiceTitle ?? ''],
 *       fresh: () => ({ accntId: dealer.id }),
 *       rows: [{ kind: 'text', name: 'invoiceTitle', label: '发票抬头', required: true }],
 *       checks: [{ field: 'invoiceTitle', text: '请输入发票抬头!' }],
 *     }
 */
export interface SubRecords<R extends SubRecord> {
  /** The row that makes a new one. */
  add: string
  lines(row: R): Line[]
  /** The page of one of them. */
  item: PageFor
  /** They are saved and deleted below this path. */
  path: string
  fresh(): R
  /** How a new one is made, where an empty form isn't the only way; `open` takes what is filled in already. */
  create?(open: (more?: Partial<R>) => void): void
  /** What a record takes over from the open one whenever it is opened. */
  opened?(row: R): void
  /** Rows that open pickers need the stack of the tab. */
  rows: Rows<R> | ((stack: PageStack) => Rows<R>)
  checks: readonly Check<R>[]
  /** Further buttons. */
  actions?(record: R): Action[]
  /** Text of the button that saves. */
  save?: string
  /** The rows show changes, or at least deletions, by themselves: the server is asked again only for the rest, such as new records. */
  keepsRows?: true | 'deleting'
  saved?(record: R): void
}

export interface SubRecordScreen<R extends SubRecord = SubRecord> {
  records: SubRecords<R>
  recordList: Filtered<R, object>
  subRecord: R
  subRecordRows: Rows<R>
  subRecordNavigator: PageStack
  /** Pages in a tab have no title; their way back stands at the foot. */
  pxaTabSecondPageFlag: true
  /** Of the record that they belong to. */
  ItemPageIsReadOnly?: boolean
  openRecord(row: R): void
  newRecord(): void
  actions(): Action[]
}

export function subRecordsController<R extends SubRecord>(screen: SubRecordScreen<R>, records: SubRecords<R>, list: Filtered<R, object>): void {
  const stack = createStack()
  const { path, item, keepsRows } = records
  const isNew = () => screen.subRecord.dataOperationType === 'new'

  function open(record: R) {
    screen.subRecord = record
    stack.pushPage(item)
  }

  async function save() {
    const record = screen.subRecord
    if (!passes(record, records.checks) || !photosArrived(record.id)) return
    // Kept for every attempt: where an answer is lost there is still only one.
    record.id ||= getId()
    const reply = await runAction<R>({ path: `${path}/upsert`, about: record, body: record, ...SAVE })
    if (!reply) return
    const wasNew = isNew()
    Object.assign(record, reply.result, { dataOperationType: '' })
    if (wasNew || keepsRows !== true) list.find()
    records.saved?.(record)
    stack.popPage()
  }

  async function remove() {
    const { id } = screen.subRecord
    const gone = await runAction({ method: 'GET', path: `${path}/deleteById`, body: { id }, ...REMOVE })
    if (!gone) return
    if (keepsRows) spliceOne(list.list, id)
    else list.find()
    stack.popPage()
  }

  Object.assign(screen, {
    records,
    recordList: list,
    subRecordNavigator: stack,
    subRecordRows: typeof records.rows === 'function' ? records.rows(stack) : records.rows,
    pxaTabSecondPageFlag: true,
    openRecord(row) {
      records.opened?.(row)
      open(row)
    },
    newRecord: () => (records.create ?? ((create) => create()))((more) => open({ ...records.fresh(), dataOperationType: 'new', ...more })),
    actions: () => [
      { text: '返回', run: () => holdsPage() || stack.popPage(), always: true },
      ...(records.actions?.(screen.subRecord) ?? []),
      { text: '删除', question: '你确定要删除该记录吗？', disabled: isNew(), run: remove },
      { text: records.save ?? '保存', run: save },
    ],
  } satisfies Partial<SubRecordScreen<R>>)
}

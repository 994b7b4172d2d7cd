import { getDateForNDay } from '@/app/helpers'
import { root } from '@/app/state'
import { IS_UNSENT, ORDERS, type Keys, type OrderKind } from './kinds'
import { select } from './store'
import type { StoredRow, Table } from './tables'

type OfflineAccount = StoredRow<'pxa_accnt'> & { acctDiretOrederCount?: number }
type DirectOrderHead = StoredRow<'pxa_direct_order'>
type DirectOrderLine = StoredRow<'pxa_direct_order_item'>
type SaleOrderHead = StoredRow<'pxa_sale_order'>
type SaleOrderLine = StoredRow<'pxa_sale_order_item'>
export type PriceLine = StoredRow<'pxa_price_list_item'>

/** The store's notion of today: the phone's own date. */
const today = () => getDateForNDay(0)

/** In edition `corvel` each account carries the number of its direct-order lines of today. */
export function queryAccntData({ acctType }: { acctType: string }): Promise<OfflineAccount[]> {
  const where = 'FROM pxa_accnt a WHERE a.acctType = ?'
  if (root.user.appId !== 'corvel') return select(`SELECT a.* ${where}`, [acctType], 'acctName')
  return select(
    `WITH taken AS (
       SELECT head.acctId, count(*) AS lines FROM pxa_direct_order head
       JOIN pxa_direct_order_item line ON line.headId = head.id
       WHERE instr(head.created, ?) AND line.dataOperationType <> 'del' GROUP BY head.acctId)
     SELECT a.*, coalesce((SELECT lines FROM taken WHERE taken.acctId = a.id), 0) AS acctDiretOrederCount ${where}`,
    [today(), acctType],
    'acctName',
  )
}

const ofAccount =
  <T extends Table>(table: T) =>
  ({ acctId }: { acctId: string }): Promise<StoredRow<T>[]> =>
    select(`SELECT * FROM ${table} WHERE acctId = ?`, [acctId])

export const queryBatchData = ofAccount('pxa_batch')
export const querykaBatchData = ofAccount('pxa_kaBatch')
export const queryStockData = ofAccount('pxa_stock')
export const querykaStockData = ofAccount('pxa_kaStock')
export const queryPsiData = ofAccount('pxa_psi')

interface HeadFilter {
  acctId?: string
  status?: string
  date?: string
}

/** Without a filter: today's orders that wait for the upload. A date finds orders of any day, and so does the list those that were not sent. */
function headQuery<R>(kind: OrderKind, filter?: HeadFilter): Promise<R[]> {
  const { head, account, status, date } = ORDERS[kind]
  const conditions: [sql: string, value: string | undefined][] = filter?.acctId
    ? [[`${account} = ?`, filter.acctId]]
    : [
        [`${status} = ?`, filter?.status],
        [`instr(${date}, ?)`, filter?.date],
        [filter ? `(instr(created, ?) OR ${IS_UNSENT})` : 'instr(created, ?)', filter?.date ? undefined : today()],
        ['upd_status = ?', filter ? undefined : 'N'],
      ]
  const given = conditions.filter(([, value]) => value)
  return select(
    `SELECT * FROM ${head} WHERE ${given.map(([sql]) => sql).join(' AND ')} ORDER BY created DESC`,
    given.map(([, value]) => value!),
  )
}

export const queryDirectOrderData = (filter?: { acctId?: string; status?: string; shipDate?: string }) =>
  headQuery<DirectOrderHead>('direct', filter && { ...filter, date: filter.shipDate ?? '' })

export const querySaleOrderData = (filter?: { acctId?: string; status?: string; requiredDate?: string }) =>
  headQuery<SaleOrderHead>('sales', filter && { ...filter, date: filter.requiredDate ?? '' })

/**
 * The lines of an order; `hide` leaves out those that the user has removed. A list that is open may still hold
 * the phone's own head of an order that has come back from the server since.
 */
export function linesOf(kind: OrderKind, { id, tempId = '' }: Keys, hide: boolean) {
  const { head, line, lineHead, lineTempHead, deleted } = ORDERS[kind]
  const shown = hide ? ` AND dataOperationType <> '${deleted}'` : ''
  return id
    ? {
        sql: `SELECT * FROM ${line} WHERE ${lineHead} = coalesce((SELECT id FROM ${head} WHERE tempId = ? AND tempId <> ''), ?)${shown}`,
        bind: [tempId, id],
      }
    : { sql: `SELECT * FROM ${line} WHERE ${lineTempHead} = ?${shown}`, bind: [tempId] }
}

const lineQuery =
  <R>(kind: OrderKind) =>
  (head: Keys, hide?: string): Promise<R[]> => {
    const { sql, bind } = linesOf(kind, head, Boolean(hide))
    return select(sql, bind)
  }

export const queryDirectOrderItemData = lineQuery<DirectOrderLine>('direct')
export const querySaleOrderItemData = lineQuery<SaleOrderLine>('sales')

const BY_CLASS = 'ORDER BY logisBill, typeBill, abbreviation DESC'
const PRICE_LIST = 'SELECT * FROM pxa_price_list_item WHERE priceListId = (SELECT priceListId FROM pxa_accnt WHERE id = ?)'

/** What the order's account can buy, in edition `corvel` on the order's ship date. */
export const queryPriceListItemData = (order: { acctId?: string; shipDate?: string; dotId?: string }): Promise<PriceLine[]> => {
  const { acctId = '', shipDate = '', dotId = '' } = order
  if (root.user.appId !== 'corvel') return select(PRICE_LIST, [dotId])
  // A text that is no date gives no day, and a comparison with none is never true.
  return select(
    `${PRICE_LIST} AND julianday(startDate) <= julianday(?) AND (endDate = '' OR julianday(endDate) >= julianday(?)) ${BY_CLASS}`,
    [acctId, shipDate, shipDate],
  )
}

/** The gift pool. */
export const queryPriceListItemData2 = (): Promise<PriceLine[]> =>
  select(`SELECT * FROM pxa_price_list_item WHERE priceListId = '' ${BY_CLASS}`)

/** When a kind of data was last downloaded; empty when it never was. */
export const queryDownLoadTime = async (type: string): Promise<string> =>
  (await select<{ download: string }>('SELECT download FROM pxa_downLoad_date WHERE type = ?', [type]))[0]?.download ?? ''

/**
 * The tables of the offline store and their columns, in the order in which they are created. A new column goes to the end
 * of its table and none leaves its place: rows that older versions have set aside are known by their position alone.
 */
const COLUMNS = {
  pxa_accnt: [
    'id', 'distributorErpCode', 'distributorErpId', 'distributorErpAddrId', 'acctCode', 'acctName', 'acctParentCode',
    'acctParentName', 'acctParentId', 'priceListName', 'priceListId', 'orgId', 'orgName', 'acctType', 'salesCenter',
    'sellType', 'acctStatus', 'accessType', 'terminalType', 'dotGrade', 'visitedCount', 'province', 'city', 'district',
    'address', 'lng', 'lat', 'xattr1', 'xattr2', 'xattr3', 'xattr4', 'xattr5', 'xattr6', 'xattr7', 'asnesFlag',
    'fstContactName', 'fstContactPhone', 'fstContactEmail', 'secContactName', 'secContactPhone', 'secContactEmail',
    'mainAddrId', 'created', 'last_upd', 'primaryPostnEmpName', 'primaryPostnId', 'primaryOrgName', 'primaryOrgId',
    'stockHistoryStatus',
  ],
  pxa_price_list: [
    'id', 'created', 'last_upd', 'createdBy', 'accntId', 'priceListName', 'startDate', 'endDate',
  ],
  pxa_price_list_item: [
    'id', 'priceListId', 'prodId', 'prodUnit', 'prodNum', 'prodSubUnit', 'prodSubNum', 'price', 'transfer', 'subTransfer',
    'prodName', 'abbreviation', 'prodCode', 'logisBill', 'typeBill', 'descLogisBill', 'descTypeBill', 'startDate', 'endDate',
  ],
  pxa_kaBatch: [
    'id', 'created', 'last_upd', 'createdBy', 'last_upd_by', 'minUnitCount', 'prodId', 'prodCode', 'prodName',
    'abbreviation', 'recordNameName', 'aliveDays', 'productDate', 'batchNum', 'transferCount', 'acctId',
  ],
  pxa_psi: [
    'id', 'created', 'last_upd', 'createdBy', 'last_upd_by', 'minUnitCount', 'prodId', 'prodCode', 'prodName',
    'abbreviation', 'transferCount', 'acctName', 'quantityIn', 'quantityOut', 'quantityStock', 'acctId',
  ],
  pxa_kaStock: [
    'id', 'created', 'last_upd', 'createdBy', 'last_upd_by', 'minUnitCount', 'prodId', 'prodCode', 'prodName',
    'abbreviation', 'collectPostnName', 'collectDate', 'minimumUnitNum', 'transferCount', 'acctId',
  ],
  pxa_direct_order: [
    'id', 'tempId', 'created', 'last_upd', 'upd_status', 'createdBy', 'last_upd_by', 'orgId', 'postnId', 'userId',
    'principalId', 'primaryPostnId', 'distributorErpAddrId', 'orderNo', 'orderNum', 'status', 'orderType', 'orderTypeVal',
    'orderMainType', 'submitter', 'submitTime', 'submitDate', 'acctId', 'parentAcctId', 'acctNo', 'acctName', 'address',
    'comments', 'shipDate', 'xattr1', 'xattr2', 'xattr3', 'xattr4', 'xattr5', 'xattr6', 'xattr7',
  ],
  pxa_direct_order_item: [
    'id', 'tempId', 'headId', 'tempHeadId', 'orderStatus', 'orgId', 'prodId', 'prodUnit', 'prodNum', 'prodSubUnit',
    'prodSubNum', 'minUnit', 'orderQty', 'shipQty', 'price', 'prodTotalAmount', 'transfer', 'subTransfer', 'prodName',
    'abbreviation', 'prodCode', 'afterAmount', 'logisBill', 'typeBill', 'descLogisBill', 'descTypeBill', 'dataOperationType',
  ],
  pxa_batch: [
    'id', 'created', 'last_upd', 'createdBy', 'last_upd_by', 'recordNameName', 'minUnitCount', 'prodId', 'prodCode',
    'prodName', 'productDate', 'batchNum', 'unit1Count', 'unit1Name', 'unit2Count', 'unit2Name', 'transferCount', 'acctId',
  ],
  pxa_stock: [
    'id', 'created', 'last_upd', 'createdBy', 'last_upd_by', 'minUnitCount', 'prodId', 'prodCode', 'prodName',
    'beforeStockBigUnit', 'maxUnitName', 'beforeStockMinUnit', 'minUnitName', 'collectPostnName', 'collectDate', 'acctId',
  ],
  pxa_sale_order: [
    'id', 'tempId', 'created', 'last_upd', 'upd_status', 'createdBy', 'createdByName', 'last_upd_by', 'orgId', 'postnId',
    'orderNo', 'orderStatus', 'orderType', 'submiter', 'submitDate', 'address', 'comments', 'comfirmDate', 'loadingDate',
    'requiredDate', 'contactName', 'contactTel', 'dotId', 'dotName', 'acctId', 'acctName', 'acctCode',
  ],
  pxa_sale_order_item: [
    'id', 'tempId', 'tempOrderId', 'orderId', 'created', 'last_upd', 'createdBy', 'last_upd_by', 'prodId', 'prodName',
    'headId', 'prodNum', 'prodUnit', 'transfer', 'prodSubNum', 'prodSubUnit', 'subTransfer', 'qty', 'price',
    'prodTotalAmount', 'promoTotalAmount', 'dataOperationType',
  ],
} as const

export type Table = keyof typeof COLUMNS

/** A row as the store answers it: every column a text, the empty one where there is no value. */
export type StoredRow<T extends Table> = Record<(typeof COLUMNS)[T][number], string>

const TABLES = Object.keys(COLUMNS) as Table[]

export const columnsOf = (table: Table): readonly string[] => COLUMNS[table]

/** The codes under which the times of a table's downloads are kept: the full download's first, then those of the settings. */
export const DOWNLOADED_AS = {
  pxa_accnt: ['Store', 'KAStore', 'Dealer', 'KA', 'kaStore'],
  pxa_price_list: ['price', 'KAPrice', 'kaPrice'],
  pxa_price_list_item: ['priceItem', 'KAPriceItem', 'kaPriceItem'],
  pxa_kaBatch: ['KABatch', 'kaBatch'],
  pxa_psi: ['psi'],
  pxa_kaStock: ['KAStock', 'kaStock'],
  pxa_direct_order: ['directOrder', 'kaOrder'],
  pxa_direct_order_item: ['directOrderItem', 'kaOrderItem'],
  pxa_batch: ['Batch', 'batch'],
  pxa_stock: ['Stock', 'stock'],
  pxa_sale_order: ['order'],
  pxa_sale_order_item: ['orderItem'],
} as const satisfies Record<Table, readonly string[]>

/** A column is never NULL, also in rows that were stored before it came. */
const defined = (table: Table, column: string): string =>
  `${column} ${table === 'pxa_price_list_item' && /^(start|end)Date$/.test(column) ? 'date' : 'text'} DEFAULT ''`

/**
 * Adds what the tables of an older version lack; `found` are the columns that they have. Since the server sends only what
 * has changed, the next download of such a table brings everything.
 */
export const growTables = (found: { table: string; column: string }[]): string[] =>
  TABLES.flatMap((table) => {
    const missing = columnsOf(table).filter((column) => !found.some((one) => one.table === table && one.column === column))
    if (missing.length === 0) return []
    return [
      ...missing.map((column) => `ALTER TABLE ${table} ADD COLUMN ${defined(table, column)}`),
      `UPDATE pxa_downLoad_date SET download = '' WHERE type IN (${DOWNLOADED_AS[table].map((type) => `'${type}'`).join()})`,
    ]
  })

/** Creates what is missing and leaves the rest alone. */
export const createTables = (): string[] => [
  'CREATE TABLE IF NOT EXISTS pxa_user_data (login text)',
  // The position that the downloaded rows belong to.
  'CREATE TABLE IF NOT EXISTS pxa_position (postnId text)',
  'CREATE TABLE IF NOT EXISTS pxa_downLoad_date (id text, type text, last_upd date, download date, created text, createdBy text, last_upd_by text)',
  ...TABLES.map(
    (table) => `CREATE TABLE IF NOT EXISTS ${table} (${columnsOf(table).map((column) => defined(table, column)).join()})`,
  ),
  // Orders that were saved on this phone and are not on the server in that form: no download touches them.
  // `onServer` tells what an upload without an answer may have left there: the same order, sent `once` or more often
  // (`same`), or an `older` form of it.
  'CREATE TABLE IF NOT EXISTS pxa_unsent (id text, onServer text)',
  // Orders whose heads are newer than their lines: the next download of lines brings all of theirs.
  'CREATE TABLE IF NOT EXISTS pxa_lines_due (id text)',
  // The phone's own ids of orders and lines whose place the server's have taken. Forms that are open may still hold them;
  // no page outlives this.
  'CREATE TEMP TABLE IF NOT EXISTS pxa_replaced (tempId text)',
  // Unsent orders of other users, out of sight until their owner signs in again: rows as JSON, by name; older versions wrote lists.
  'CREATE TABLE IF NOT EXISTS pxa_aside (login text, source text, body text)',
]

/** Everything but the owner, in the order in which it is emptied and dropped. */
export const DATA_TABLES = [
  'pxa_downLoad_date', 'pxa_accnt', 'pxa_price_list', 'pxa_price_list_item', 'pxa_batch', 'pxa_kaBatch', 'pxa_stock', 'pxa_kaStock',
  'pxa_psi', 'pxa_sale_order', 'pxa_sale_order_item', 'pxa_direct_order', 'pxa_direct_order_item', 'pxa_unsent', 'pxa_lines_due',
]

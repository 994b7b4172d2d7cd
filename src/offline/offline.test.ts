/*
 * Runs the offline store against database files held in memory and a `fetch` that answers from a
 * table, so that downloads, edits and uploads are checked end to end. `start` loads the modules
 * anew while the files of the same test stay, which is how a restart, an update of the app or a
 * change of user is played. A test calls it before it touches the store, then sets `replies` for
 * the next exchange and looks at rows, `requests` and `alerts`. Those three and the files are
 * shared by all tests and emptied before each.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { damageTable, memoryFiles, MemoryWorker } from '@/platform/database.memory'
import { setItem } from '@/platform/storage'
import type { User } from '@/services/auth'
import type { Keys } from './kinds'
import OLDER from './offline.test.sql?raw'
import type { Table } from './tables'

/** A text is the body as it is. */
type Reply = object | string | 500
/**
 * Only the type is taken here. An ordinary import would load the module once for all tests, and
 * `start` has to decide when it is loaded.
 */
type Service = typeof import('./sqliteService')

/** What the server answers, by the end of the path; a function sees the request. */
let replies: Record<string, Reply | ((url: URL, body?: unknown) => Reply | Promise<Reply>)>
/**
 * In the order of arrival. `body` is there only when one was sent, and `posts` tells uploads from
 * downloads by that.
 */
let requests: { path: string; query: Record<string, string>; body?: unknown }[]
/**
 * A plain text came through `showAlert`, an object with `stays` through `showNotice`, so a test
 * can also tell which of the two was used.
 */
let alerts: unknown[]

// Vitest moves this call above the imports, before `alerts` has a value. That works because the
// two functions read the variable only when they are called. The mock also outlives
// `vi.resetModules()`, so it holds for the modules of each later `start`.
vi.mock('@/app/alert', () => ({ showAlert: (text: unknown) => alerts.push(text), showNotice: (text: unknown) => alerts.push({ stays: text }) }))

/**
 * Plays the server for the stubbed `fetch`: notes the request, finds the reply for its path and
 * turns it into a response or a failure.
 */
const answer = async (address: string, init: RequestInit = {}) => {
  // The app asks by bare paths, which `URL` cannot read without a base.
  const url = new URL(address, 'http://server')
  const body = init.body ? (JSON.parse(String(init.body)) as unknown) : undefined
  requests.push({ path: url.pathname, query: Object.fromEntries(url.searchParams), ...(body !== undefined && { body }) })
  // The first key that ends the path wins, so `/queryPriceList` does not catch
  // `/queryPriceListItem`, while an empty key catches every request. What has no entry succeeds
  // with no rows, and the server's time equals the phone's.
  const reply = Object.entries(replies).find(([path]) => url.pathname.endsWith(path))?.[1] ?? {
    success: true, result: url.pathname.endsWith('/getServiceTime') ? Date.now() : [],
  }
  // A function may wait before it answers, or run checks of its own while the request is still
  // open. What it returns is then treated like a fixed reply, so it can also yield `'cut'` or 500.
  const data = typeof reply === 'function' ? await reply(url, body) : reply
  // `fetch` rejects with a `TypeError` when the network fails. This has to be asked before texts
  // are taken for bodies, since `'cut'` is a text too.
  if (data === 'cut') throw new TypeError('Failed to fetch')
  if (data === 500) return new Response('', { status: 500 })
  // A text goes out untouched, which keeps the spelling of numbers: `JSON.stringify` would turn
  // 25.00 into 25 before the store ever saw it.
  return new Response(typeof data === 'string' ? data : JSON.stringify(data))
}

/** Opens the app anew, on the files that are there; `columns` are those that an update of the app has brought. */
async function start(user: Partial<User> = {}, columns: Partial<Record<Table, string>> = {}): Promise<Service> {
  // Drops module state such as running promises and counters, as a restart would. `memoryFiles`
  // and `MemoryWorker` were imported at the top, so the test keeps hold of the same ones.
  vi.resetModules()
  const { columnsOf } = await import('./tables')
  // The column has to be in the list before the service loads. Both get the same copy of `tables`,
  // because no reset lies between the two imports.
  for (const [table, column] of Object.entries(columns)) (columnsOf(table as Table) as string[]).push(column)
  const { root } = await import('@/app/state')
  root.user = { id: 'U1', login: 'WANGFANG', name: '王芳', appId: 'corvel', list: [], ...user } as unknown as User
  // The user stands both in the app's state and in storage. Tests that change the position midway
  // write both as well, to keep them in step.
  setItem('Quor_User_json_string', JSON.stringify(root.user))
  return import('./sqliteService')
}

beforeEach(() => {
  // Without this the orders of one test would be found by the next, since the files outlast
  // `start`.
  memoryFiles.clear()
  replies = {}
  requests = []
  alerts = []
  vi.stubGlobal('Worker', MemoryWorker)
  vi.stubGlobal('fetch', answer)
  // Only `Date` is faked, so timers and promises run as usual. The clock stands still at 10:00 on
  // 20 May 2024 (months count from 0), hence a download that notes its time writes exactly
  // `2024-05-20 10:00:00`.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 4, 20, 10) })
})

/**
 * One hour before the frozen clock and on the same day, so such orders fall under the rules for
 * today in the lists and in the upload.
 */
const TODAY = '2024-05-20 09:00:00'
const ids = (rows: { id: string }[]) => rows.map(({ id }) => id)
type Made = Keys & Record<string, unknown>
/**
 * An order as a form saves it. With `tempId` equal to `id` it was made on this phone; a test that
 * changes an order of the server passes the server's `id` and an empty `tempId`. `more` comes last
 * and may override each of these.
 */
const taken = (id: string, more = {}): Made => ({ id, tempId: id, status: 'New', upd_status: 'N', created: TODAY, acctId: 'KS-1', acctName: '家和', ...more })
/**
 * A direct line without an `id` of its own, tied to its head by both columns. Lines made by this
 * with the same arguments are equal in all fields, so tests that must tell them apart add a
 * `tempId` or a quantity.
 */
const line = (headId: string, more = {}): Made => ({ headId, tempHeadId: headId, prodId: 'PR-1', orderQty: 0, dataOperationType: 'new', ...more })

describe('the store belongs to one user', () => {
  test('another one finds nothing of him; his unsent orders wait until he comes back, the rest is gone', async () => {
    const first = await start()
    replies = { queryAllCustomer: { success: true, result: [{ id: 'A1', acctType: 'KAStore' }] } }
    await first.downAccntData({ type: 'KAStore', acctType: 'KAStore', lastUpdated: '' })
    // The quotation marks have to survive both the saving and the time during which the order is
    // set aside for the other user.
    await first.saveOrder('direct', taken('1', { comments: '加"急"' }), [line('1', { orderQty: 12 })])
    replies = {}

    const other = await start({ login: 'ZHANGWEI' })
    expect(await other.queryDirectOrderData({ acctId: 'KS-1' })).toEqual([])
    expect([await other.countUnsentOrders(), await other.queryUserData()]).toEqual([0, [{ login: 'ZHANGWEI' }]])
    // The second user has nothing to send, and this must not send the first one's order either.
    // Giving up the store two lines below likewise may only cost him his own order 2.
    await other.uploadOrders('direct', () => {})
    await other.saveOrder('direct', taken('2'), [])
    expect(await other.deleteDataBase()).toBe(true)

    const back = await start()
    // A column that was not given reads back as an empty text, and the number 12 of the line as
    // the text `12`.
    expect(await back.queryDirectOrderData()).toMatchObject([{ id: '1', comments: '加"急"', orderNo: '' }])
    expect(await back.queryDirectOrderItemData({ id: '1' })).toMatchObject([{ orderQty: '12' }])
    expect([await back.countUnsentOrders(), await back.queryAccntData({ acctType: 'KAStore' })]).toEqual([1, []])
    // Order 2 was given up with the store, so it must not come back with its user.
    expect(await (await start({ login: 'ZHANGWEI' })).countUnsentOrders()).toBe(0)
  })

  test('downloads belong to one position, orders that were taken in it to their user', async () => {
    const accounts = (...found: string[]) => ({ success: true, result: found.map((id) => ({ id, acctType: 'KAStore' })) })
    const first = await start({ postn_id: 'P1' })
    // The paths end differently, `queryAllCustomer` for the accounts and `queryAll` for the
    // orders, so neither key catches the other's request. The order `SERVER` is there to show that
    // downloaded orders go while order 1 stays.
    replies = { queryAllCustomer: accounts('A1'), queryAll: { success: true, result: [{ id: 'SERVER', status: 'Submitted' }] } }
    const download = (service: Service) => service.downAccntData({ type: 'KAStore', acctType: 'KAStore', lastUpdated: '' })
    await download(first)
    await first.downDirectOrderData({ type: 'directOrder', lastUpdated: '' })
    await first.saveOrder('direct', taken('1'), [line('1')])

    // Changed while the app was open, or at the next sign-in.
    const { root } = await import('@/app/state')
    // This is the very `root` the service works with, because the modules have not been reset
    // since `start`.
    root.user = { ...root.user, postn_id: 'P2' }
    setItem('Quor_User_json_string', JSON.stringify(root.user))
    expect(await first.followPosition()).toBe(true)
    expect(await first.queryAccntData({ acctType: 'KAStore' })).toEqual([])
    // An empty time makes the next download ask for everything. If the old one stayed, the new
    // position would only get what changed since then.
    expect(await first.queryDownLoadTime('KAStore')).toBe('')
    expect(ids(await first.queryDirectOrderData())).toEqual(['1'])
    expect(await first.queryDirectOrderItemData({ id: '1' })).toHaveLength(1)
    // Now the store holds accounts of position P2. The start in P1 has to notice the difference by
    // itself, without a call of `followPosition`.
    await download(first)
    const next = await start({ postn_id: 'P1' })
    expect([(await next.queryAccntData({ acctType: 'KAStore' })).length, await next.countUnsentOrders()]).toEqual([0, 1])
  })

  test('also when its tables cannot be emptied', async () => {
    await (await start()).saveOrder('direct', taken('1'), [])
    // A trigger of this kind fires for each row deleted, so the order saved above is needed for
    // the emptying to fail. The other user must still get a store of his own, and the first one
    // his order back.
    memoryFiles.get('qzapp.db')!.exec(`CREATE TRIGGER stuck BEFORE DELETE ON pxa_direct_order BEGIN SELECT raise(ABORT, 'stuck'); END`)
    const other = await start({ login: 'ZHANGWEI' })
    expect(await other.queryDirectOrderData({ acctId: 'KS-1' })).toEqual([])
    expect(await other.queryUserData()).toEqual([{ login: 'ZHANGWEI' }])
    expect(ids(await (await start()).queryDirectOrderData())).toEqual(['1'])
  })
})

describe('after an update that brings columns', () => {
  // One new column in each of three tables. The table of `psi` gets none, which makes it the
  // control: its time has to stay.
  const NEW = { pxa_direct_order: 'invoice', pxa_sale_order_item: 'batch', pxa_price_list: 'currency' } as const
  // Runs after the outer `beforeEach`, whose empty files and `Worker` it needs. It writes the
  // older store through the database module itself, so that the next `start` finds it as an update
  // would.
  beforeEach(async () => {
    vi.resetModules()
    await (await import('@/platform/database')).database('qzapp.db').transaction([{ sql: OLDER }])
  })

  test('the store has them too, and only the tables that lacked them are downloaded whole', async () => {
    const service = await start({ login: 'ZHANGWEI', postn_id: 'P1' }, NEW)
    await service.saveOrder('direct', taken('1', { invoice: '普票' }), [line('1')])
    expect(await service.queryDirectOrderData()).toMatchObject([{ id: '1', invoice: '普票' }])
    // `psi` keeps the time that the older store had. `price` starts from nothing, since rows
    // already stored have no `currency` and a download of changes alone would never fill it in.
    expect(await Promise.all(['psi', 'price', 'kaPrice'].map(service.queryDownLoadTime))).toEqual(['2024-05-01 00:00:00', '', ''])
    replies = { '/queryPriceList': { success: true, result: [{ id: 'PL-1', currency: 'CNY' }] } }
    expect(await service.downPriceListData({ type: 'price', lastUpdated: '' })).toBe(true)
    // Once is enough.
    expect(await (await start({ login: 'ZHANGWEI', postn_id: 'P1' }, NEW)).queryDownLoadTime('price')).not.toBe('')
  })

  test('orders that an older version has set aside come back field by field, and so do those of this one', async () => {
    await (await start({ login: 'ZHANGWEI' }, NEW)).saveOrder('direct', taken('1', { invoice: '普票' }), [])
    const back = await start({}, NEW)
    expect(await back.countUnsentOrders()).toBe(2)
    // In the set-aside rows each field holds the name of its own column. A value that was put back
    // by position instead of by name would therefore show up under the wrong column, and a new
    // column has to be empty.
    for (const table of ['pxa_direct_order', 'pxa_direct_order_item', 'pxa_sale_order', 'pxa_sale_order_item'] as const) {
      const rows = memoryFiles.get('qzapp.db')!.selectObjects(`SELECT * FROM ${table}`)
      const columns = Object.keys(rows[0]!)
      expect(rows).toEqual([Object.fromEntries(columns.map((column) => [column, Object.values<string>(NEW).includes(column) ? '' : column]))])
    }
    expect(await (await start({ login: 'ZHANGWEI' }, NEW)).queryDirectOrderData()).toMatchObject([{ id: '1', invoice: '普票', orderNo: '' }])
  })
})

describe('a damaged store', () => {
  const damage = (table: string, byte = 255) => damageTable('qzapp.db', table, byte)

  // The damage hits the accounts alone. They can be downloaded again and so come back empty, while
  // the order and its line are carried over into the new store.
  test('is rebuilt around the unsent orders', async () => {
    await (await start()).saveOrder('direct', taken('1'), [line('1', { prodId: 'PR-7' })])
    await damage('pxa_accnt')
    const service = await start()
    expect(await service.queryAccntData({ acctType: 'KAStore' })).toEqual([])
    expect(await service.queryDirectOrderItemData({ id: '1' })).toMatchObject([{ prodId: 'PR-7' }])
    expect(await service.countUnsentOrders()).toBe(1)
  })

  // Here the orders suffer as well. An empty list would tell the user that he had none, so reading
  // has to fail until `deleteDataBase` is called.
  test('is left alone when they cannot be read, until the user gives them up', async () => {
    await (await start()).saveOrder('direct', taken('1'), [])
    await damage('pxa_accnt')
    // Zeros read like an empty table.
    await damage('pxa_direct_order', 0)
    const service = await start()
    await expect(service.queryAccntData({ acctType: 'KAStore' })).rejects.toThrow('离线数据已损坏')
    await expect(service.queryDirectOrderData()).rejects.toThrow('离线数据已损坏')
    expect(await service.deleteDataBase()).toBe(true)
    expect(await service.queryDirectOrderData()).toEqual([])
  })

  // When the table is damaged, it holds only the second user's order 2; order 1 was set aside at
  // the change of user. Giving up the one must not touch the other.
  test('when one user gives up his orders, those of another stay', async () => {
    await (await start()).saveOrder('direct', taken('1'), [])
    await (await start({ login: 'ZHANGWEI' })).saveOrder('direct', taken('2'), [])
    await damage('pxa_direct_order')
    const other = await start({ login: 'ZHANGWEI' })
    expect(await other.deleteDataBase()).toBe(true)
    expect(await other.queryDirectOrderData()).toEqual([])
    expect(ids(await (await start()).queryDirectOrderData())).toEqual(['1'])
  })
})

describe('orders', () => {
  test('heads are found by the rules of the lists', async () => {
    const { saveDirectOrderData, queryDirectOrderData } = await start()
    const yesterday = '2024-05-19 23:59:59'
    await saveDirectOrderData(taken('1', { created: '2024-05-20 08:00:00', shipDate: '2024-05-21' }))
    await saveDirectOrderData(taken('2', { status: 'Submitted', upd_status: '' }))
    await saveDirectOrderData(taken('3', { created: yesterday, shipDate: '2024-05-21' }))
    await saveDirectOrderData(taken('4', { created: yesterday, status: 'Submitted', shipDate: '2024-05-21', acctId: 'KS-2' }))
    // Saving marks an order as unsent, and unsent ones are listed whatever their day. Without the
    // marks the four orders show the plain rules of day, status and ship date.
    memoryFiles.get('qzapp.db')!.exec('DELETE FROM pxa_unsent')
    const found = async (filter?: Parameters<typeof queryDirectOrderData>[0]) => ids(await queryDirectOrderData(filter))
    // Without a filter only new orders of today count: 2 is submitted, 3 and 4 are from yesterday.
    expect(await found()).toEqual(['1'])
    // Empty filters lift the status but not the day. Order 2 was made at 09:00 and 1 at 08:00, so
    // the later one comes first.
    expect(await found({ status: '', shipDate: '' })).toEqual(['2', '1'])
    expect(await found({ status: 'Submitted' })).toEqual(['2'])
    // A ship date lifts the limit to today: 3 and 4 were made yesterday and are found.
    expect(await found({ shipDate: '2024-05-21' })).toEqual(['1', '3', '4'])
    expect(await found({ status: 'Submitted', shipDate: '2024-05-21' })).toEqual(['4'])
    // With an account neither the day nor the status counts: 2 is listed though it is submitted,
    // and 3 though it is from yesterday. Only 4 is left out, being of another account.
    expect(await found({ acctId: 'KS-1', status: 'New' })).toEqual(['2', '1', '3'])
    // What was not sent is in the list whatever its day.
    await saveDirectOrderData(taken('0', { created: '2024-04-30 09:00:00', shipDate: '2024-05-01' }))
    // Order 0 is from April and appears because it is unsent, but a filter still applies to it: it
    // is not submitted, and its ship date is 1 May.
    expect(await Promise.all([found({}), found({ status: 'New' }), found({ status: 'Submitted' }), found({ shipDate: '2024-05-21' })])).toEqual([
      ['2', '1', '0'], ['1', '0'], ['2'], ['1', '3', '4'],
    ])
  })

  test('a second save replaces what the first one stored', async () => {
    const { saveOrder, queryDirectOrderData, queryDirectOrderItemData } = await start()
    // The two lines have the same product and no `id` or `tempId`. Saving again must neither add
    // to them, which would give four, nor merge them into one. The quantity 0 is kept as `0` here,
    // whereas a downloaded number 0 is stored as an empty text.
    const lines = [line('1'), line('1', { orderQty: 12 })]
    await saveOrder('direct', taken('1', { comments: null }), lines)
    lines[1]!.orderQty = 15
    await saveOrder('direct', taken('1', { comments: '加急' }), lines)
    expect(await queryDirectOrderData()).toMatchObject([{ comments: '加急', orderNo: '' }])
    expect((await queryDirectOrderItemData({ id: '1' })).map(({ orderQty }) => orderQty)).toEqual(['0', '15'])
  })

  test('a removed sales line stays for the upload only when the server knows it', async () => {
    const { saveSaleOrderItemData, deleteSaleOrderItemData, querySaleOrderItemData } = await start({ appId: 'qz' })
    const known: Made = { id: 'L1', orderId: 'S1' }
    const fresh: Made = { tempId: '77', orderId: 'S1' }
    await saveSaleOrderItemData([known, fresh])
    // The last one has no key at all. It must match nothing, although `fresh` was saved without an
    // `id` and could be taken for its equal.
    for (const removed of [known, fresh, {}]) expect(await deleteSaleOrderItemData(removed)).toBe(true)
    // The second argument leaves out lines with that mark. Without it L1 is still there, marked
    // for the upload, while the line that only the phone knew is gone.
    expect(await querySaleOrderItemData({ id: 'S1' }, 'delete')).toEqual([])
    expect(await querySaleOrderItemData({ id: 'S1' })).toMatchObject([{ id: 'L1', dataOperationType: 'delete' }])
  })
})

describe('downloads', () => {
  const request = { type: 'directOrder', lastUpdated: '' }
  const rows = (...result: object[]) => ({ success: true, result })

  test('ask for what has changed, and note the time only when the rows are stored', async () => {
    const service = await start()
    replies = { '/queryAllCustomer': { success: false, message: '无权限' }, '/kaStockItem/queryAll': 'cut' }
    await service.downAllData()
    const asked = (path: string) => requests.filter((one) => one.path.endsWith(path)).map(({ query }) => query)
    // Compared as sets, since the downloads run side by side and their messages come in no fixed
    // order.
    expect(new Set(alerts)).toEqual(new Set(['客户获取失败:无权限', '系统错误！', '离线数据更新成功']))

    replies = {}
    await service.downAllData()
    const my = { securityModel: 'my' }
    // Index 1 is the second round. What failed in the first, accounts and stock, asks for
    // everything again; what was stored sends the time of the first round. The gifts keep no time
    // and ask the same both times.
    expect(asked('/queryAllCustomer')[1]).toEqual({ acctType: 'KAStore', lastUpdated: '', ...my })
    expect(asked('/kaStockItem/queryAll')[1]).toEqual({ acctType: 'KAStore', lastUpd: '', ...my })
    expect(asked('/kaBatch/queryAll')[1]).toEqual({ acctType: 'KAStore', lastUpdated: '2024-05-20 10:00:00', ...my })
    expect(asked('/queryPriceListItem')[1]).toEqual({ appId: 'corvel', lastUpdated: '2024-05-20 10:00:00', ...my })
    expect(asked('/personalProduct/queryAll')).toEqual([{ userId: 'U1' }, { userId: 'U1' }])
  })

  test('say at the start what the server says, and nothing of a missing network', async () => {
    await start()
    const { startOffline } = await import('./start')
    // The empty key cuts every path, the question for the server's time included.
    replies = { '': 'cut' }
    await startOffline()
    expect(alerts).toEqual([])
    // A status of 500 is an answer, so it is reported even for downloads that nobody asked for.
    // Only an unreachable server is passed over.
    replies = { '/queryAllCustomer': { success: false, message: '无权限' }, '/kaStockItem/queryAll': 500 }
    await startOffline()
    expect(alerts).toEqual(expect.arrayContaining(['客户获取失败:无权限', '系统错误！']))
  })

  test('note no time by a clock that may be wrong', async () => {
    const { update, queryDownLoadTime } = await start()
    // Without the server's time the phone's clock cannot be checked. The download itself succeeds,
    // but `stored` leaves out the statement that notes its time, and the next one asks for
    // everything.
    replies = { '/getServiceTime': 'cut' }
    await update('KAStore')
    expect(await queryDownLoadTime('KAStore')).toBe('')
  })

  test('replace by id, the last of equal ones, and store no zeros', async () => {
    const { downAccntData, queryAccntData } = await start({ appId: 'qz' })
    const shop = { acctType: 'Store', created: TODAY }
    const stores = { type: 'Store', acctType: 'Store', lastUpdated: '' }
    replies = { '/queryAllCustomer': rows({ ...shop, id: 'A', acctName: '张记' }, { ...shop, id: 'B', acctName: '阿福' }) }
    await downAccntData(stores)
    replies = {
      '/queryAllCustomer': rows({ ...shop, id: 'A', acctName: '李记' }, { ...shop, id: 'A', acctName: '白记', visitedCount: 0, xattr7: '万客来' }),
    }
    await downAccntData(stores)
    // B was not in the second reply and stays, since a download deletes only the ids it brings. A
    // came twice, and the row with the higher `rowid`, the second, counts.
    expect(await queryAccntData({ acctType: 'Store' })).toMatchObject([
      { id: 'B', acctName: '阿福' },
      { id: 'A', acctName: '白记', visitedCount: '', xattr7: '万客来' },
    ])
  })

  test.each([
    ['0', ''], ['0.00', ''], ['"0"', '0'], ['null', ''], ['false', ''], ['true', 'true'], ['1', '1'], ['25.00', '25'], ['2.61', '2.61'],
    ['"\\u5f20 \\"]},{"', '张 "]},{'],
  ])('stores %s as "%s"', async (sent, stored) => {
    const { downAccntData, queryAccntData } = await start({ appId: 'qz' })
    // The value is set into the raw text, so 0.00 arrives as written. The numbers 0 and 0.00, null
    // and false become empty, while the text "0" stays. The last case holds an escaped quotation
    // mark and brackets that look like the end of a row, which must not split it.
    replies = { '/queryAllCustomer': `{"success":true,"result":[{"id":"A","acctType":"Store","address":${sent}}]}` }
    await downAccntData({ type: 'Store', acctType: 'Store', lastUpdated: '' })
    expect(await queryAccntData({ acctType: 'Store' })).toMatchObject([{ id: 'A', address: stored }])
  })

  test('a failed store keeps the old rows and is reported', async () => {
    const { downPriceListData, queryDownLoadTime, initDataBase } = await start()
    // The table has to exist before a trigger can be put on it.
    await initDataBase()
    memoryFiles.get('qzapp.db')!.exec(`CREATE TRIGGER full BEFORE INSERT ON pxa_price_list BEGIN SELECT raise(ABORT, 'disk full'); END`)
    replies = { '/queryPriceList': rows({ id: 'PL-1' }) }
    expect(await downPriceListData({ type: 'KAPrice', lastUpdated: '' })).toBe(false)
    expect(alerts).toEqual([expect.stringContaining('disk full')])
    // The time belongs to the same statements as the rows, so when the insert aborts it is not
    // noted either.
    expect(await queryDownLoadTime('KAPrice')).toBe('')
  })

  test('the server copy takes the place of an uploaded order', async () => {
    const { saveOrder, downDirectOrderData, queryDirectOrderData, queryDirectOrderItemData, countUnsentOrders } = await start()
    await saveOrder('direct', taken('1'), [line('1')])
    // Nothing was uploaded here: the `tempId` 1 in the reply is all that ties S1 to the order on
    // the phone. S2 is approved and gets no `N`, because `headsReplaced` is followed by an insert
    // that gives it only to new orders.
    replies = { '/directOrder/queryAll': rows({ id: 'S1', tempId: '1', status: 'New', created: TODAY }, { id: 'S2', status: 'Approved', created: TODAY }) }
    await downDirectOrderData(request)
    expect(await queryDirectOrderData({})).toMatchObject([{ id: 'S1', upd_status: 'N' }, { id: 'S2', upd_status: '' }])
    // Its lines serve until the server's are here.
    expect(await queryDirectOrderItemData({ id: 'S1' })).toMatchObject([{ prodId: 'PR-1' }])
    expect(await countUnsentOrders()).toBe(0)
  })

  test('an order changed on the phone keeps its changes until they are sent', async () => {
    const { saveOrder, downDirectOrderData, downDirectOrderItemData, queryDirectOrderItemData, queryDirectOrderData } = await start()
    // S1 is unsent from here on. Both replies are stored without their rows for it, so the
    // quantity stays 30 and does not fall back to 12.
    await saveOrder('direct', taken('S1', { tempId: '', comments: '改过' }), [line('S1', { id: 'L1', orderQty: 30 })])
    replies = {
      '/directOrder/queryAll': rows({ id: 'S1', status: 'New', created: TODAY }),
      '/queryAllDirectItem': rows({ id: 'L1', headId: 'S1', orderQty: 12 }),
    }
    await downDirectOrderData(request)
    await downDirectOrderItemData({ ...request, type: 'directOrderItem' })
    expect(await queryDirectOrderData({})).toMatchObject([{ comments: '改过' }])
    expect(await queryDirectOrderItemData({ id: 'S1' })).toMatchObject([{ orderQty: '30' }])
  })

  test('a download cut between heads and lines leaves the old lines, or an order that can only be looked at', async () => {
    const { saveOrder, downDirectOrderData, downDirectOrderItemData, queryDirectOrderItemData } = await start()
    const order = (comments: string) => ({ id: 'S1', status: 'New', created: TODAY, comments })
    const linesDown = () => downDirectOrderItemData({ ...request, type: 'directOrderItem' })
    replies = { '/directOrder/queryAll': rows(order('')), '/queryAllDirectItem': 'cut' }
    await downDirectOrderData(request)
    await linesDown()
    // The head is here and its lines are still due. Saving now would pass off an order without its
    // lines as complete.
    await expect(saveOrder('direct', taken('S1'), [line('S1')])).rejects.toThrow('尚未下载完整')

    replies = { '/queryAllDirectItem': rows({ id: 'L1', headId: 'S1' }, { id: 'L2', headId: 'S1' }) }
    await linesDown()
    replies = { '/directOrder/queryAll': rows(order('改过')), '/queryAllDirectItem': 'cut' }
    await downDirectOrderData(request)
    await linesDown()
    // The changed head makes the lines due again, but the old ones stay until new ones have
    // arrived.
    expect(ids(await queryDirectOrderItemData({ id: 'S1' }))).toEqual(['L1', 'L2'])
    replies = { '/queryAllDirectItem': rows({ id: 'L3', headId: 'S1' }) }
    await linesDown()
    // The reply names neither L1 nor L2, yet both go: lines of an order that is due give way
    // together, not one by one by `id`.
    expect(ids(await queryDirectOrderItemData({ id: 'S1' }))).toEqual(['L3'])
  })

  test('lines of a replaced head are asked for again', async () => {
    const { update, queryDownLoadTime, downDirectOrderData } = await start()
    await update('directOrder')
    await downDirectOrderData({ type: 'kaOrder', lastUpdated: '2024-05-01 00:00:00' })
    // The first update set this time to 10:00 on 20 May. Heads were then fetched from 1 May on,
    // and the earlier of the two times is kept, so that the lines of all those heads come too.
    expect(await queryDownLoadTime('directOrderItem')).toBe('2024-05-01 00:00:00')
  })

  test.each([
    [25, 3, '8.33'],
    [10, 4, '2.50'],
    [10, 0, ''],
  ])('%d for %d pieces is a price of "%s"', async (afterAmount, orderQty, price) => {
    const { downDirectOrderItemData, queryDirectOrderItemData } = await start()
    // The count of 0 small units is stored as an empty text. So is a quantity of 0, and the price
    // is then left empty instead of divided; otherwise 25 / 3 gives 8.33 and 10 / 4 gives 2.50.
    // The `tempId` sent below is dropped, as it is worked out to be empty.
    const orderQtyUnit = { maxUnitName: 'Case', maxUnitCount: 2, maxUnitTransfer: 12, minUnitName: 'Box', minUnitCount: 0, minUnitTransfer: 1 }
    replies = { '/queryAllDirectItem': rows({ id: 'L1', headId: 'S1', afterAmount, orderQty, orderQtyUnit, tempId: 'x' }) }
    await downDirectOrderItemData({ ...request, type: 'directOrderItem' })
    expect(await queryDirectOrderItemData({ id: 'S1' })).toMatchObject([
      { price, tempId: '', prodUnit: 'Case', prodNum: '2', transfer: '12', prodSubUnit: 'Box', prodSubNum: '', subTransfer: '1' },
    ])
  })

  test('an order offers the lines of its price list that are valid on the ship date, and the gifts apart', async () => {
    const { downAccntData, downPriceListItemData, queryPriceListItemData, queryPriceListItemData2 } = await start()
    const unitList = [{ unitName: 'Case', transferCount: 24 }, { unitName: 'Box', transferCount: 1 }]
    // An `endDate` that is not given disappears from the JSON, and such a line has no end.
    const price = (id: string, startDate: string, endDate?: string) => ({ id, priceListId: 'PL-1', price: 8.5, startDate, endDate, unitList })
    replies = {
      '/queryAllCustomer': rows({ id: 'KS-1', acctType: 'KAStore', priceListId: 'PL-1' }),
      '/queryPriceListItem': rows(
        price('open', '2024-01-01'), price('last day', '2024-01-01', '2024-05-21'), price('over', '2024-01-01', '2024-05-20'),
        price('to come', '2024-05-22'), price('no date', ''),
      ),
      '/personalProduct/queryAll': rows({ id: 'G1', prodName: '试饮装', minUnit: 'Box', transfer: 24 }),
    }
    await downAccntData({ type: 'KAStore', acctType: 'KAStore', lastUpdated: '' })
    await downPriceListItemData({ type: 'KAPriceItem', lastUpdated: '' })
    const offered = await queryPriceListItemData({ acctId: 'KS-1', shipDate: '2024-05-21' })
    // For 21 May the last day still counts, so the line ending on the 21st is offered and the one
    // ending on the 20th is not. One starts on the 22nd, and one has no start at all.
    expect(ids(offered)).toEqual(['open', 'last day'])
    expect(offered[0]).toMatchObject({ price: '8.5', prodUnit: 'Case', transfer: '24', prodSubUnit: 'Box', subTransfer: '1' })
    // Without a ship date no line can be shown to be valid, so none is offered.
    expect(await queryPriceListItemData({ acctId: 'KS-1' })).toEqual([])
    expect(await queryPriceListItemData2()).toMatchObject([
      { id: 'G1', priceListId: '', prodUnit: '箱', prodSubUnit: 'Box', price: '0', transfer: '24', subTransfer: '1' },
    ])
  })
})

describe('an answer that comes late', () => {
  const stores = { type: 'KAStore', acctType: 'KAStore', lastUpdated: '2024-05-01 00:00:00' }

  /** Begins a download whose answer comes when `end` is called. */
  async function begin(path: string, result: object[], download: () => Promise<boolean>) {
    // Replaced as soon as the request arrives; before that there is nothing to answer.
    let answer = (_reply: object) => {}
    const asked = new Promise<void>((resolve) => {
      replies = { [path]: () => (resolve(), new Promise<object>((answered) => (answer = answered))) }
    })
    // Not awaited, since it can only end after the answer that the caller gives later.
    const ended = download()
    // Once the request is out, the download has already noted the state of the store it builds on.
    // A change made earlier would be part of that state and would not make the answer late.
    await asked
    return () => (answer({ success: true, result }), ended)
  }

  test.each<[string, (service: Service) => Promise<unknown>]>([
    ['the store was emptied', ({ clearDataBase }) => clearDataBase()],
    ['the tables were dropped', ({ deleteDataBase }) => deleteDataBase()],
    ['the user has changed his position', async ({ followPosition }) => {
      const { root } = await import('@/app/state')
      root.user.postn_id = 'P2'
      setItem('Quor_User_json_string', JSON.stringify(root.user))
      await followPosition()
    }],
  ])('is not stored when %s: what it builds on is gone', async (_what, change) => {
    const service = await start({ postn_id: 'P1' })
    const end = await begin('/queryAllCustomer', [{ id: 'A1', acctType: 'KAStore' }], () => service.downAccntData(stores))
    // Falls between question and answer. The count of emptyings has then moved on, so the download
    // finds another state than it began with and stores nothing, not even its time.
    await change(service)
    await end()
    expect(await service.initDataBase()).toBe(true)
    expect(await service.queryAccntData({ acctType: 'KAStore' })).toEqual([])
    expect(await service.queryDownLoadTime('KAStore')).toBe('')
  })

  test('brings no lines to heads that are newer', async () => {
    const { downDirectOrderData, downDirectOrderItemData, saveOrder } = await start()
    // An empty reply is the telling case. If it were stored after the heads, it would clear S1
    // from the lines still due, and S1 would pass for a complete order without lines.
    const end = await begin('/queryAllDirectItem', [], () => downDirectOrderItemData({ type: 'directOrderItem', lastUpdated: '' }))
    replies = { '/directOrder/queryAll': { success: true, result: [{ id: 'S1', status: 'New', created: TODAY }] } }
    await downDirectOrderData({ type: 'directOrder', lastUpdated: '' })
    await end()
    await expect(saveOrder('direct', taken('S1'), [line('S1')])).rejects.toThrow('尚未下载完整')
  })
})

describe('the upload', () => {
  const path = '/mobile/directOrder/offlineInsert'
  const posts = () => requests.filter(({ body }) => body).map(({ body }) => ids(body as { id: string }[]))

  test('sends today and the days before apart, with their lines, and removes what was accepted', async () => {
    const { saveOrder, uploadOrders, queryDirectOrderData } = await start()
    await saveOrder('direct', taken('1'), [line('1', { dataOperationType: 'del' })])
    await saveOrder('direct', taken('2'), [])
    await saveOrder('direct', taken('0', { created: '2024-05-18 09:00:00' }), [])
    replies = { [path]: (_url, body) => ({ success: ids(body as never)[0] !== '0', message: '发货日期已过' }) }
    const refresh = vi.fn()
    // Two calls at once must make one upload: two requests in all, one for each group of days, and
    // a single refresh.
    await Promise.all([uploadOrders('direct', refresh), uploadOrders('direct', refresh)])

    expect(posts()).toEqual([['1', '2'], ['0']])
    const [first, second] = requests[0]!.body as Record<string, unknown>[]
    // The upload is the first thing asked of the server here. An order without lines goes out
    // without the field, not with an empty list.
    expect(first!.orderItemList).toMatchObject([{ orderQty: '0', dataOperationType: 'del' }])
    expect(second).not.toHaveProperty('orderItemList')
    expect(alerts).toEqual(['上传成功!', { stays: '家和\n上传失败：发货日期已过' }])
    expect(ids(await queryDirectOrderData({ acctId: 'KS-1' }))).toEqual(['0'])
    expect(refresh).toHaveBeenCalledOnce()
  })

  test('sends of the downloaded orders only those that were changed here', async () => {
    const { saveOrder, uploadOrders, downDirectOrderData } = await start()
    const order = (id: string) => ({ id, status: 'New', created: TODAY })
    // Both are new and get `upd_status` N when they are stored, so that mark alone must not send
    // them. The lines are fetched next because saving S2 is refused while they are due.
    replies = { '/directOrder/queryAll': { success: true, result: [order('S1'), order('S2')] } }
    await downDirectOrderData({ type: 'directOrder', lastUpdated: '' })
    replies = { '/queryAllDirectItem': { success: true, result: [] } }
    const { downDirectOrderItemData } = await import('./sqliteService')
    await downDirectOrderItemData({ type: 'directOrderItem', lastUpdated: '' })
    await saveOrder('direct', taken('S2', { tempId: '' }), [])
    await uploadOrders('direct', () => {})
    expect(posts()).toEqual([['S2']])
  })

  test('lets no refused order hold up the others, and keeps that one', async () => {
    const { saveOrder, uploadOrders, queryDirectOrderData } = await start()
    for (const id of ['1', '2', '3']) await saveOrder('direct', taken(id, { acctName: `网点${id}` }), [])
    // Only order 1 by itself is accepted: the bundle joins to `1,2,3` and is refused. To find out
    // which orders are at fault each has to be sent alone, and then 2 and 3 bring their own
    // reasons, shown together in one notice.
    replies = { [path]: (_url, body) => ({ success: ids(body as never).join() === '1', message: `订单${ids(body as never).join()}已审核` }) }
    await uploadOrders('direct', () => {})
    expect(alerts).toEqual(['上传成功!', { stays: '网点2\n上传失败：订单2已审核\n\n网点3\n上传失败：订单3已审核' }])
    expect(ids(await queryDirectOrderData()).sort()).toEqual(['2', '3'])
  })

  test('names the store also where one order alone is refused', async () => {
    const { saveOrder, uploadOrders } = await start()
    await saveOrder('direct', taken('1', { created: '2024-05-18 09:00:00' }), [])
    replies = { [path]: { success: false, message: '发货日期已过' } }
    await uploadOrders('direct', () => {})
    expect(alerts).toEqual([{ stays: '家和\n上传失败：发货日期已过' }])
  })

  test('lets no order on which the server breaks hold up the others', async () => {
    const { saveOrder, uploadOrders, queryDirectOrderData } = await start()
    for (const id of ['1', '2', '3']) await saveOrder('direct', taken(id), [])
    // The server fails on whatever holds order 2, first on the bundle and then on the order alone,
    // while 1 and 3 go through.
    replies = { [path]: (_url, body) => (ids(body as never).includes('2') ? 500 : { success: true }) }
    await uploadOrders('direct', () => {})
    expect(alerts).toEqual(['上传成功!', { stays: '家和\n系统错误!' }])
    expect(ids(await queryDirectOrderData())).toEqual(['2'])
  })

  test('lets no change slip in between while it begins', async () => {
    const { saveOrder, uploadOrders } = await start()
    await saveOrder('direct', taken('1'), [])
    // Not awaited, so that the save below comes before the upload has got anywhere. The lock must
    // therefore be in place as soon as the call is made.
    const upload = uploadOrders('direct', () => {})
    await expect(saveOrder('direct', taken('1', { comments: '改过' }), [])).rejects.toThrow('正在上传')
    await upload
  })

  test('a form that was open meanwhile saves its order anew, and no download takes that away', async () => {
    const { saveOrder, uploadOrders, update, queryDirectOrderData } = await start()
    await saveOrder('direct', taken('1'), [line('1')])
    await uploadOrders('direct', () => {})
    // The order had left the phone, and the open form brings it back as unsent. The head that
    // comes next names `tempId` 1 and would replace it, losing the change.
    await saveOrder('direct', taken('1', { comments: '改过' }), [line('1')])
    replies = { '/directOrder/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', status: 'New', created: TODAY }] } }
    await update('directOrder')
    expect(await queryDirectOrderData({})).toMatchObject([{ id: '1', comments: '改过' }])
  })

  test('a list that was open meanwhile still leads to the order, once and with its lines', async () => {
    const { saveOrder, uploadOrders, update, queryDirectOrderData, queryDirectOrderItemData } = await start()
    await saveOrder('direct', taken('1'), [line('1')])
    // Read before the upload, so it keeps the key 1 even when the order has come back as S1.
    const [old] = await queryDirectOrderData({})
    await uploadOrders('direct', () => {})
    replies = {
      '/directOrder/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', status: 'New', created: TODAY }] },
      '/queryAllDirectItem': { success: true, result: [{ id: 'L1', headId: 'S1' }] },
    }
    await update('directOrder')
    const lines = await queryDirectOrderItemData(old!)
    expect(ids(lines)).toEqual(['L1'])
    // Saved under the old key, the change has to land on S1. A second order under 1 would show the
    // same order twice.
    await saveOrder('direct', { ...old!, comments: '改过' } as Keys, lines)
    await update('directOrder')
    expect(await queryDirectOrderData({})).toMatchObject([{ id: 'S1', comments: '改过' }])
    expect(ids(await queryDirectOrderItemData({ id: 'S1' }))).toEqual(['L1'])
  })

  test('lines that come back before their order are there once', async () => {
    const { saveOrder, uploadOrders, downDirectOrderData, downDirectOrderItemData, queryDirectOrderItemData } = await start()
    const theirs = async () => ids(await queryDirectOrderItemData({ id: 'S1' }))
    const linesDown = () => downDirectOrderItemData({ type: 'directOrderItem', lastUpdated: '' })
    replies = {
      '/directOrder/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', status: 'New', created: TODAY }] },
      '/queryAllDirectItem': { success: true, result: [{ id: 'L1', headId: 'S1' }] },
    }
    await saveOrder('direct', taken('1'), [line('1')])
    await uploadOrders('direct', () => {})
    // L1 arrives while its head S1 is not here yet. When the head follows, the phone's own line
    // would be moved to S1 beside it, so it gives way first.
    await linesDown()
    await downDirectOrderData({ type: 'directOrder', lastUpdated: '' })
    expect(await theirs()).toEqual(['L1'])

    replies['/queryAllDirectItem'] = { success: true, result: [{ id: 'L1', headId: 'S1' }, { id: 'L2', headId: 'S1' }] }
    await linesDown()
    // The same again for an order that already has its number: the new line has no `id`, and
    // `linesReplaced` removes such lines of each order that the reply brings lines for.
    await saveOrder('direct', taken('S1', { tempId: '1' }), [line('S1', { tempHeadId: '1' })])
    await uploadOrders('direct', () => {})
    await linesDown()
    expect(await theirs()).toEqual(['L1', 'L2'])
  })

  test('a form that was open while the lines of the server came does not double them', async () => {
    const { saveOrder, uploadOrders, update, queryDirectOrderItemData } = await start()
    await saveOrder('direct', taken('1'), [line('1', { tempId: 'a' }), line('1', { tempId: 'b' })])
    await uploadOrders('direct', () => {})
    replies = { '/directOrder/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', status: 'New', created: TODAY }] }, '/queryAllDirectItem': 'cut' }
    await update('directOrder')
    // What a form holds that was opened now: the phone's lines a and b, already moved to S1
    // because the server's were cut off.
    const shown = await queryDirectOrderItemData({ id: 'S1' })
    replies = { '/queryAllDirectItem': { success: true, result: ['L1', 'L2', 'L3'].map((id) => ({ id, headId: 'S1' })) } }
    await update('directOrderItem')
    await saveOrder('direct', taken('S1', { tempId: '1' }), [line('S1', { id: 'L3', dataOperationType: 'del' })])
    // The form knows nothing of L1 to L3. Stored beside a and b, the server's copies would double
    // them, so L1 and L2 must not be there afterwards. L3 stays although this save does not name
    // it.
    await saveOrder('direct', taken('S1', { tempId: '1' }), [...shown, line('S1', { tempId: 'c' })])
    // What was removed has to travel.
    expect((await queryDirectOrderItemData({ id: 'S1' })).map(({ id, tempId }) => id || tempId)).toEqual(['L3', 'a', 'b', 'c'])
  })

  test('no line can be removed from an order that is on the server alone', async () => {
    const { saveOrder, uploadOrders, update, deleteSaleOrderItemData, querySaleOrderData } = await start({ appId: 'qz' })
    const its = { tempId: '11', orderId: '1', tempOrderId: '1' }
    await saveOrder('sales', taken('1'), [its])
    await uploadOrders('sales', () => {})
    // The accepted order has left the phone, so there is nothing here on which a removal could be
    // noted, and false says so.
    expect(await deleteSaleOrderItemData(its)).toBe(false)
    replies = { '/order/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', orderStatus: 'New', created: TODAY }] } }
    await update('order')
    expect(ids(await querySaleOrderData({}))).toEqual(['S1'])
  })

  test('changes that are given up give way to the order of the server', async () => {
    const { saveOrder, discardOrder, queryDownLoadTime, update, uploadOrders, queryDirectOrderData } = await start()
    await update('directOrder')
    await saveOrder('direct', taken('1'), [line('1')])
    // Order 1 has no version on the server to go back to, so the time of the heads stays as it
    // was.
    await discardOrder('direct', taken('1'))
    // It was on this phone alone.
    expect([await queryDirectOrderData({}), await queryDownLoadTime('directOrder')]).toEqual([[], '2024-05-20 10:00:00'])
    const order = taken('S1', { tempId: '' })
    await saveOrder('direct', order, [])
    // Tries to give up the order while its upload is under way, which must fail. The refusal then
    // leaves the order unsent, so that it can be given up afterwards.
    replies = { [path]: () => expect(discardOrder('direct', order)).rejects.toThrow('正在上传').then(() => ({ success: false })) }
    await uploadOrders('direct', () => {})
    await discardOrder('direct', order)
    // S1 does exist on the server. The empty time makes the next download fetch everything, since
    // a question for changes alone might pass over it.
    expect(await queryDownLoadTime('directOrder')).toBe('')
  })

  test('keeps everything when no answer comes, and says when there is nothing to send', async () => {
    const { saveOrder, uploadOrders, countUnsentOrders } = await start()
    const refresh = vi.fn()
    await uploadOrders('direct', refresh)
    await saveOrder('direct', taken('1'), [])
    replies = { [path]: 'cut' }
    await uploadOrders('direct', refresh)
    // The first call found nothing to send, the second got no answer. Neither changed the store,
    // so the list is not refreshed.
    expect(alerts).toEqual(['无上传数据!', '系统错误!'])
    expect(await countUnsentOrders()).toBe(1)
    expect(refresh).not.toHaveBeenCalled()
  })

  test('an order that had arrived without an answer comes back, though a download has passed over it and the server sees nothing new', async () => {
    const { saveOrder, uploadOrders, update, queryDirectOrderData } = await start()
    const order = { id: 'S1', status: 'New', created: TODAY }
    // The server sends S1 only when asked for everything. The download in between brings nothing,
    // and the one after the accepted upload must therefore ask without a time, or S1 would be gone
    // from the phone for good.
    replies = { '/directOrder/queryAll': (url) => ({ success: true, result: url.searchParams.get('lastUpdated') ? [] : [order] }), [path]: 'cut' }
    await update('directOrder')
    await saveOrder('direct', taken('S1', { tempId: '' }), [])
    await uploadOrders('direct', () => {})
    await update('directOrder')
    delete replies[path]
    await uploadOrders('direct', () => {})
    await update('directOrder')
    expect(ids(await queryDirectOrderData({}))).toEqual(['S1'])
  })

  test('an order changed after an upload without an answer keeps its changes until they are sent', async () => {
    const { saveOrder, uploadOrders, downDirectOrderData, queryDirectOrderData } = await start()
    await saveOrder('direct', taken('1'), [])
    replies = { [path]: 'cut', '/directOrder/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', created: TODAY }] } }
    await uploadOrders('direct', () => {})
    // Changed after the upload was cut, the order differs from what the server may have. Its
    // `tempId` alone would let S1 replace it, as it does with an order not touched since.
    await saveOrder('direct', taken('1', { comments: '改过' }), [])
    // Nor does a second one change that: the server may have the first form.
    await uploadOrders('direct', () => {})
    await downDirectOrderData({ type: 'directOrder', lastUpdated: '' })
    expect(await queryDirectOrderData({})).toMatchObject([{ id: '1', comments: '改过' }])
  })

  test.each(['without an answer', 'that could not take the order away'])('a line removed after an upload %s is removed on the server too', async (which) => {
    const { saveOrder, uploadOrders, deleteSaleOrderItemData, querySaleOrderItemData } = await start({ appId: 'qz' })
    const its = { tempId: '11', orderId: '1' }
    await saveOrder('sales', taken('1'), [its])
    // Two ways to the same doubt: the answer is lost, or the order is accepted but the trigger
    // keeps it from being deleted here. In both the server may have the line, so removing it has
    // to leave a mark for the next upload.
    if (which === 'without an answer') replies = { '/offlineOrderInsert': 'cut' }
    else memoryFiles.get('qzapp.db')!.exec(`CREATE TRIGGER stuck BEFORE DELETE ON pxa_sale_order BEGIN SELECT raise(ABORT, 'stuck'); END`)
    await uploadOrders('sales', () => {})
    await deleteSaleOrderItemData(its)
    expect(await querySaleOrderItemData({ id: '1' })).toMatchObject([{ tempId: '11', dataOperationType: 'delete' }])
  })

  test('a line removed after a refusal alone was never there', async () => {
    const { saveOrder, uploadOrders, deleteSaleOrderItemData, querySaleOrderItemData } = await start({ appId: 'qz' })
    const [first, second] = [{ tempId: '11', orderId: '1' }, { tempId: '12', orderId: '1' }]
    await saveOrder('sales', taken('1'), [first, second])
    const upload = async (reply: (typeof replies)[string]) => {
      replies = { '/offlineOrderInsert': reply }
      await uploadOrders('sales', () => {})
    }
    // A refusal means that the server took nothing, so the first line can simply go.
    await upload({ success: false })
    await deleteSaleOrderItemData(first)
    expect(await querySaleOrderItemData({ id: '1' })).toMatchObject([second])
    await upload('cut')
    // This refusal speaks only for itself. The attempt before it got no answer and may have
    // arrived, so the second line has to be marked.
    await upload({ success: false })
    await deleteSaleOrderItemData(second)
    expect(await querySaleOrderItemData({ id: '1' })).toMatchObject([{ tempId: '12', dataOperationType: 'delete' }])
  })

  test('so is one of an order whose lines have not come back yet', async () => {
    const { saveOrder, uploadOrders, update, deleteSaleOrderItemData, querySaleOrderItemData } = await start({ appId: 'qz' })
    const its: Made = { tempId: '11', orderId: '1', tempOrderId: '1' }
    await saveOrder('sales', taken('1'), [its])
    replies = {
      '/order/queryAll': { success: true, result: [{ id: 'S1', tempId: '1', orderStatus: 'New', created: TODAY }] },
      '/queryAllSaleOrderItem': 'cut',
    }
    await uploadOrders('sales', () => {})
    await update('order')
    // The phone's line, serving under S1 until the server's lines come. It has no `id`, but it was
    // uploaded, so the server knows it.
    const [kept] = await querySaleOrderItemData({ id: 'S1' })
    await deleteSaleOrderItemData(kept!)
    expect(await querySaleOrderItemData({ id: 'S1' })).toMatchObject([{ tempId: '11', dataOperationType: 'delete' }])
  })

  test('lets new orders in meanwhile, but no change to those that are due', async () => {
    const { saveOrder, uploadOrders, queryDirectOrderData } = await start()
    await saveOrder('direct', taken('1'), [])
    await saveOrder('direct', taken('0', { created: '2024-05-18 09:00:00' }), [])
    replies = {
      [path]: async () => {
        // Runs for each of the two requests, so both orders have to be locked throughout, also the
        // one whose request is not the present one.
        for (const id of ['1', '0']) await expect(saveOrder('direct', taken(id, { comments: '改' }), [])).rejects.toThrow('正在上传')
        await saveOrder('direct', taken('2'), [])
        return { success: true }
      },
    }
    await uploadOrders('direct', () => {})
    // Order 2 was saved after the upload had chosen its orders, so it was not sent and must not be
    // removed with them.
    expect(ids(await queryDirectOrderData())).toEqual(['2'])
  })
})

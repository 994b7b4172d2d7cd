/*
 * Fetches an address's order balance into the shared `root`, emptied first so that no earlier
 * balance shows meanwhile. Queries are numbered, and an overtaken one neither writes its reply nor
 * calls back.
 */
import { root } from '@/app/state'
import { http, type Envelope } from './http'

/** What the dealer's address may still order for; the field names are the server's. */
export interface CreditBalance {
  checkFlag?: 'Y' | 'N'
  creditMode?: number
  accoutBalance?: number | string
  calcBalance?: number | string
}

declare module '@/app/state' {
  interface Shared {
    acctCreditBalance: CreditBalance
  }
}

root.acctCreditBalance = {}

let balanceQueries = 0

export async function getCreditBalance(addressId?: string, callback?: () => void): Promise<void> {
  // With A as 1 and B as 2, A's late reply finds the counter at 2 and is dropped.
  const query = ++balanceQueries
  root.acctCreditBalance = {}
  const reply = await http
    .post<never, Envelope & CreditBalance>('/dms/pick/queryUserBalance', { addressId: addressId || root.user.addrId })
    .catch((failure: Error) => void console.info('查找信控余额出错：', failure.message))
  // Another address may have been chosen meanwhile.
  if (query !== balanceQueries) return
  // A failed request comes through the catch as undefined and ends like a refusal, without the
  // callback.
  if (!reply?.success) {
    if (reply) console.info('查找信控余额失败：', reply.message ?? '')
    root.acctCreditBalance = { accoutBalance: '', calcBalance: '', checkFlag: 'N' }
    return
  }
  root.acctCreditBalance = reply
  callback?.()
}

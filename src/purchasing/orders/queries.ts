import { runQuery } from '@/services/query'
import type { Answers } from '@/services/action'
import { says } from '../answers'
import type { PurchaseLine, Settlement } from './records'

/** What an activity order is placed against. */
export const querySettlements = async (id: string): Promise<Settlement[] | undefined> =>
  (await runQuery<Settlement[]>({ path: '/dmsapp/settlement/querySettleByOrderId', body: { id }, ...says('查询订单相关活动信息出错：') }))?.result

/** Until when orders for an address are taken today. */
export const queryLimit = async (address: string | undefined, answers: Answers): Promise<string | undefined> =>
  (await runQuery<string>({ path: '/dms/reqTime/queryOrderLimitTime', params: { attr1: address }, mask: false, ...answers }))?.result

export const queryLines = async (headId: string): Promise<PurchaseLine[] | undefined> =>
  (await runQuery<PurchaseLine[]>({ path: '/dmsapp/normalOrderItem/queryAll', params: { headId }, ...says('查找订单行出错：') }))?.result

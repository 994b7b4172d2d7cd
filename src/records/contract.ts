import { isEmpty, readNumber } from '@/app/helpers'
import type { ModuleRecord } from './module'

export interface Contract extends ModuleRecord {
  agrCategory?: string
  agrNumber?: string
  busType?: string
  agrType?: string
  prodProperties?: string
  agrVersion?: string
  accntId?: string
  acctName?: string
  acctLevel?: string
  optyId?: string
  optyName?: string
  optyAddr?: string
  orgId?: string
  orgName?: string
  /** The salesman: his position, name, person and phone. */
  postnId?: string
  fstName?: string
  empId?: string
  empTel?: string
  agrAbstract?: string
  leaseStrdate?: string
  leaseEnddate?: string
  base?: string
  floor?: string
  ceiling?: string
  hydropower?: string
  other?: string
  transAmount?: string
  materialsAmount?: string
}

/** What the two kinds of contracts are called, and their parts. */
export const CATEGORIES = {
  DomesticAgr: { tab: '国内合同', title: '国内合同审批表', products: '产品数量及价格', demands: '付款方式', demand: '付款方式明细' },
  InternationalAgr: { tab: '国际合同', title: '国际合同审批表', products: '合同摘要明细', demands: '需求简要', demand: '需求简要明细' },
} as const

/** A contract has the code of its category; some screens of the firm store its text. */
export const isInternational = ({ agrCategory }: Contract): boolean => agrCategory === 'InternationalAgr' || agrCategory === CATEGORIES.InternationalAgr.tab
export const isDomestic = (contract: Contract): boolean => !isInternational(contract)
export const textsOf = (contract: Contract) => CATEGORIES[isInternational(contract) ? 'InternationalAgr' : 'DomesticAgr']

/** The sum of what was entered; nothing where nothing was. */
export function sum(amounts: unknown[]): number | '' {
  const entered = amounts.filter((amount) => !isEmpty(amount))
  return entered.length ? entered.reduce<number>((total, amount) => total + readNumber(amount), 0) : ''
}

export const outsourced = ({ base, floor, ceiling, hydropower, other }: Contract) => sum([base, floor, ceiling, hydropower, other])
export const total = (contract: Contract) => sum([outsourced(contract), contract.transAmount, contract.materialsAmount])

/** 12345.5 as 12,345.5; what is no number shows nothing. */
export const grouped = (number: number | ''): string =>
  Number.isFinite(number) ? number.toLocaleString('en-US', { maximumFractionDigits: 3 }) : ''

import { isEmpty } from '@/app/helpers'
import type { ModuleRecord } from '@/records/module'

/** One product of a notice. What was added on the phone has no `id` until it is described or stored. */
export interface NoticeLine extends ModuleRecord {
  orderId?: string | undefined
  prodId?: string
  prodName?: string
  specs?: string
  ridgepoleNum?: string
  area?: string
  prodComments?: string
  prodOrderNo?: string
  buildNo?: string
  prodUnit?: string
  prodNum?: string
}

/** Passes the goods of a contract on for production and delivery. */
export interface Notice extends ModuleRecord {
  orderNoticeId?: string
  /** In the list the text of its kind, once opened the code. */
  orderNoticeType?: string
  orderStatus?: string
  contractCode?: string
  contractType?: string
  acctId?: string
  acctName?: string
  saleMenId?: string
  saleMenName?: string
  saleMenTel?: string
  postnId?: string
  postn?: string
  orgId?: string
  org?: string
  optyId?: string
  optyCode?: string
  optyName?: string
  optyAddr?: string
  sceneChareName?: string
  sceneChareTel?: string
  serviceType?: string
  placeOrderType?: string
  approachDt?: string
  completedDt?: string
  wallThickness?: string
  door?: string
  doorMaterial?: string
  windowType?: string
  windowParts?: string
  roofTile?: string
  outsourceType?: string
  otherParts?: string
  approachCondition?: string
  baseType?: string
  electricityUsage?: string
  approachOther?: string
  deliveryDt?: string
  deliverySite?: string
  installDemand?: string
  comments?: string
  prodList?: NoticeLine[]
}

type Needed = readonly { field: keyof NoticeLine; text: string; name: string }[]

/** The two kinds of notices; `needed` is what the description of a product has to say, and what the notice calls it. */
export const KINDS = {
  'Domestic Order': {
    tab: '国内下单通知书',
    contract: 'DomesticAgr',
    needed: [
      { field: 'specs', text: '请填写产品规格!', name: '规格' },
      { field: 'ridgepoleNum', text: '请填写栋数!', name: '栋数' },
      { field: 'area', text: '请填写面积!', name: '面积' },
      { field: 'prodComments', text: '请填写产品详细描述!', name: '详细说明' },
    ] as Needed,
  },
  'International Order': {
    tab: '国际下单通知书',
    contract: 'InternationalAgr',
    needed: [{ field: 'prodOrderNo', text: '请填写生产令号!', name: '产品令号' }] as Needed,
  },
} as const
type Code = keyof typeof KINDS

export const codeOf = (tab: unknown): Code => (tab === KINDS['International Order'].tab ? 'International Order' : 'Domestic Order')
export const isAbroad = ({ orderNoticeType }: Notice): boolean => orderNoticeType === 'International Order'
export const kindOf = (notice: Notice) => KINDS[isAbroad(notice) ? 'International Order' : 'Domestic Order']

/** No buildings and no area say as little as nothing. */
export const lacks = (line: NoticeLine, field: keyof NoticeLine): boolean => isEmpty(line[field]) || Number(line[field]) === 0

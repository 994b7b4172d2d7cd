import { cny } from '@/filters'
import { grouped, isDomestic, isInternational, outsourced, textsOf, total, type Contract } from '@/records/contract'
import { viewRows, withDay } from '@/records/view'

interface Opportunity {
  optyName?: string
  accnt?: string
  stage?: string
  source?: string
  amount?: number | string
  rate?: string
  typeCd?: string
  startDt?: string
  optyDt?: string
  contact?: string
  emp?: string
  postn?: string
  org?: string
  optyAddr?: string
  prodRequire?: string
  deliverAddr?: string
  deadline?: string
  submitDt?: string
  status?: string
  resultReason?: string
  comments?: string
}

export interface Order {
  id?: string
  orderNo?: string
  acctName?: string
  orderType?: string
  orderStatus?: string
  orderTotalAmount?: number | string
  expectDate?: string
  newOrderDate?: string
  submitDate?: string
  optyName?: string
  loadingDate?: string
  payAcctName?: string
  addr?: string
  addrType?: string
  contact?: string
  contactTel?: string
  owner?: string
  comments?: string
  prodList?: { id?: string; prodName?: string; promotionPrice?: number | string; proPrice?: number | string; qty?: number | string }[]
}

interface Service {
  abstracts?: string
  type?: string
  status?: string
  acctName?: string
  priorityLevel?: string
  severityLevel?: string
  posName?: string
  orgName?: string
  province?: string
  city?: string
  district?: string
  street?: string
  comments?: string
}

const day = { as: withDay }
const money = { as: cny }
const starred = true
const isLease = (contract: Contract) => isDomestic(contract) && contract.busType === '租赁'

/** The records that discussions are about, as they are shown there. */
export const VIEWS = {
  opty: {
    title: '商机详情',
    rows: viewRows<Opportunity>([
      { title: '基本信息', fold: 'open' },
      ['商机名称', 'optyName', { starred }],
      ['客户', 'accnt', { starred }],
      ['商机阶段', 'stage', { lov: 'OPTY_STAGE', starred }],
      ['商机来源', 'source', { lov: 'OPTY_SOURCE' }],
      ['预计销售金额', 'amount', { starred }],
      ['成交概率', 'rate', { starred }],
      { title: '更多信息', fold: 'open' },
      ['商机类型', 'typeCd', { lov: 'OPTY_TYPE_CD' }],
      ['预计签单时间', 'startDt', day],
      ['商机收集时间', 'optyDt', day],
      ['联系人', 'contact'],
      ['销售人员', 'emp'],
      ['职位', 'postn'],
      ['组织', 'org'],
      ['商机地址', 'optyAddr'],
      ['产品需求', 'prodRequire'],
      ['交货地点', 'deliverAddr'],
      ['跟进截至日期', 'deadline', day],
      ['提交日期', 'submitDt'],
      ['商机状态', 'status', { lov: 'OPTY_STATUS' }],
      ['成交/失单原因', 'resultReason'],
      ['备注', 'comments'],
    ]),
  },
  order: {
    title: '订单详情',
    rows: viewRows<Order>([
      { title: '基本信息', fold: 'closed' },
      ['订单编号', 'orderNo', { when: ({ id }) => Boolean(id) }],
      ['客户', 'acctName', { starred }],
      ['订单类型', 'orderType', { lov: 'ORDER_TYPE', starred }],
      ['订单状态', 'orderStatus', { lov: 'ORDER_STATUS' }],
      ['订单金额', 'orderTotalAmount', money],
      ['期待发货日期', 'expectDate', day],
      ['下单日期', 'newOrderDate', day],
      ['提交日期', 'submitDate', day],
      { title: '相关信息', fold: 'closed' },
      ['关联商机', 'optyName'],
      ['发货日期', 'loadingDate', day],
      ['付款方', 'payAcctName'],
      ['收货地址', 'addr'],
      ['地址类型', 'addrType'],
      ['收货人', 'contact'],
      ['收货人电话', 'contactTel'],
      ['制单人', 'owner'],
      ['备注', 'comments'],
    ]),
  },
  service: {
    title: '服务请求详情',
    rows: viewRows<Service>([
      ['概要', 'abstracts', { starred }],
      ['类型', 'type', { lov: 'SERVICE_TYPE', starred }],
      ['状态', 'status', { lov: 'SERVICE_STATUS' }],
      ['客户', 'acctName', { starred }],
      ['优先级', 'priorityLevel', { lov: 'SER_PRIORITY_LEVEL' }],
      ['严重性', 'severityLevel', { lov: 'SER_SEVERITY_LEVEL' }],
      ['职位', 'posName'],
      ['组织', 'orgName'],
      { kind: 'address', name: 'province', label: '省、市、区/县' },
      ['地址', 'street'],
      ['备注', 'comments', { starred }],
    ]),
  },
  agreement: {
    title: (contract: Contract) => textsOf(contract).title,
    rows: viewRows<Contract>([
      { title: '合同审批表具体信息' },
      ['合同编号', 'agrNumber', { starred }],
      ['业务类型', 'busType', { lov: 'AGR_BUSTYPE', when: isDomestic }],
      ['合同类型', 'agrType', { lov: 'AGR_TYPE', when: isInternational }],
      ['产品性质', 'prodProperties', { lov: 'AGR_PRODPRO', when: isInternational }],
      ['合同版本', 'agrVersion'],
      ['客户名称', 'acctName', { starred }],
      ['客户分级', 'acctLevel', { when: isDomestic }],
      ['商机名称', 'optyName'],
      ['商机地址', 'optyAddr'],
      ['所属区域', 'orgName'],
      ['业务员姓名', 'fstName', { starred }],
      ['业务员电话', 'empTel'],
      ['合同摘要', 'agrAbstract', { when: isInternational }],
      ['租赁开始日期', 'leaseStrdate', { ...day, when: isLease }],
      ['租赁结束日期', 'leaseEnddate', { ...day, when: isLease }],
      { title: '外包金额明细', fold: 'open', visible: isDomestic },
      ['基础', 'base'],
      ['地坪', 'floor'],
      ['吊顶', 'ceiling'],
      ['水电', 'hydropower'],
      ['其它', 'other'],
      ['吊装运输金额', 'transAmount'],
      ['配套材料金额', 'materialsAmount'],
      { kind: 'show', label: '外包金额合计', as: (contract) => grouped(outsourced(contract)) },
      { kind: 'show', label: '总金额合计', as: (contract) => grouped(total(contract)) },
    ]),
  },
} as const

export type View = keyof typeof VIEWS

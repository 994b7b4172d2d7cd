import { reactive } from 'vue'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { cny } from '@/filters'
import type { Rows } from '@/forms/row'
import { unitText } from '@/goods/lines'
import { applyRows } from '@/onsite/applyRows'
import { pick } from '@/pickers/protocol'
import { fetchRecord, viewRows } from '@/records/view'
import { runQuery } from '@/services/query'
import { VIEWS } from '../forum/views'
import type { ApprovalFlow } from './flows'
import type { RecordKind } from './kinds'

type Rec = Record<string, unknown>
type Asked = Promise<Rec | undefined>

/** A product of a record: what it is called, and how much of it. */
interface Goods { name: unknown; code?: unknown; count: string }

interface Shown {
  rows: Rows<Rec> | ((flow: ApprovalFlow, stack: PageStack) => Rows<Rec>)
  /** By default the server says what the flow is about. */
  load?: (flow: ApprovalFlow) => Asked
  goods?: (record: Rec) => Goods[]
}

const list = (rows: unknown): Rec[] => (Array.isArray(rows) ? (rows as Rec[]) : [])
const inUnits = ({ prodCode: code, prodName: name, prodNum, prodUnit, prodSubNum, prodSubUnit }: Rec): Goods =>
  ({ name, code, count: `${String(prodNum ?? 0)}${unitText(prodUnit)} ${String(prodSubNum ?? 0)}${unitText(prodSubUnit)}` })
const priced = ({ prodCode: code, prodName: name, promoPrice, qty }: Rec): Goods => ({ name, code, count: `${cny(promoPrice)} × ${String(qty ?? '')}` })

/** The accounts of the firm's two editions are asked for in different places. */
const family = () => (root.user.appId === 'qz' ? ['accounts', 'acctAddr'] : ['kaAccounts', 'kaAcctAddr'])
const fetchAccount = ({ id: approveId, flowObjId: id }: ApprovalFlow, failed: string): Asked => fetchRecord(`/qz/${family()[0]}/queryById`, { id, approveId }, failed)

/** An account, with the position that was asked for, which stands at its main address. */
async function fetchPlace(flow: ApprovalFlow): Asked {
  const failed = '查询组织定位审批明细出错'
  const account = await fetchAccount(flow, failed)
  if (!account) return undefined
  const { mainAddrId: id, acctCode, acctName, oldLng, oldLat, oldLocateAddr } = account
  const distributorErpAddrId = root.user.appId === 'qz' ? '' : account.distributorErpAddrId
  const address = await fetchRecord<Rec>(`/qz/${family()[1]}/queryById`, { id, distributorErpAddrId }, failed)
  return address && { ...address, acctCode, acctName, oldLng, oldLat, oldLocateAddr }
}

/** An order is shown at once; its lines follow, or are missing without a word. */
async function fetchOrder({ flowObjId: id }: ApprovalFlow): Asked {
  const found = await fetchRecord<Rec>('/mobile/order/queryById', { id }, '查询订单审批明细出错')
  if (!found) return undefined
  const order = reactive(found)
  void runQuery<Rec[]>({ path: '/mobile/orderItem/queryAll', params: { orderId: order.id } }).then((reply) => (order.OrderItemList = reply?.result))
  return order
}

const district = (_: unknown, { province, city, district }: Rec) => [province, city, district].filter(Boolean).join('/')
const whenFilled = (field: string) => ({ when: (record: Rec) => !isEmpty(record[field]) })

/** The records that can be put to approval, as whoever decides sees them. */
export const SHOWN: Record<RecordKind, Shown> = {
  leave: {
    load: ({ flowObjId: id }) => fetchRecord('/mobile/attendance/queryById', { id }, '查询请假审批明细出错'),
    rows: viewRows<Rec>([
      ['请假人:', 'userName'], ['申请时间:', 'leaveTime'], ['请假开始时间:', 'startTime'], ['请假结束时间:', 'endTime'],
      ['审批人:', 'approver', whenFilled('approver')], ['审批状态:', 'status', { lov: 'QZ_ATTENDANCE_STATUS' }], ['备注说明:', 'comments'],
    ]),
  },
  plan: {
    load: ({ flowObjId: id }) => fetchRecord('/qz/visitRecords/queryVisitPlanById', { id }, '查询稽核审批明细出错'),
    rows: viewRows<Rec>([
      ['计划ID:', 'id'], ['计划状态:', 'planStatus', { lov: 'QZ_LINE_STA' }], ['计划名称:', 'planName'], ['负责人:', 'ownerName'],
      ['生成方式:', 'attr1', { lov: 'QZ_PLAN_CREATE' }], ['计划类型:', 'planType', { lov: 'QZ_PLAN_TYPE' }], ['计划周期:', 'planCycle', { lov: 'QZ_PLAN_CYCLE' }],
      ['期间:', 'period'], ['相关路线:', 'lineName'], ['计划说明:', 'planExplain'], ['所属组织:', 'agency'], ['区域:', 'region'],
      ['大区:', 'bigRegion'], ['营销中心:', 'marketingCenter'],
    ]),
  },
  org: {
    load: ({ flowObjId }) => fetchRecord('/mobile/user/queryCurrentOrgPosition', { org_id: flowObjId }, '查询组织定位审批明细出错'),
    rows: viewRows<Rec>([['组织名称:', 'org_name'], ['临时经度:', 'orgTempLng'], ['临时纬度:', 'orgTempLat'], ['定位地址:', 'orgAddress']]),
  },
  address: {
    load: fetchPlace,
    rows: viewRows<Rec>([
      { title: '网点信息' },
      ['网店编码:', 'acctCode'], ['网店名称:', 'acctName'],
      { title: '定位信息' },
      ['省份:', 'province'], ['城市:', 'city'], ['区域:', 'district'],
      ['临时经度:', 'tempLng', whenFilled('tempLng')], ['临时纬度:', 'tempLat', whenFilled('tempLat')], ['临时地址:', 'tempLocateAddr', whenFilled('tempLocateAddr')],
      ['正式经度:', 'lng', whenFilled('lng')], ['正式纬度:', 'lat', whenFilled('lat')], ['正式地址:', 'locateAddr', whenFilled('locateAddr')],
      { title: '修改信息' },
      ['原经度:', 'oldLng'], ['原纬度:', 'oldLat'], ['原定位地址:', 'oldLocateAddr'],
    ]),
  },
  store: {
    load: (flow) => fetchAccount(flow, '查询网点审批明细出错'),
    rows({ flowStatus }) {
      // Once it is decided, what stood there before; until then what is asked for.
      const [was, address] = flowStatus === 'End' ? ['old', 'oldAddr'] : ['change', 'changeAddr']
      return viewRows<Rec>([
        { title: '主要信息' },
        ['网点编码:', 'acctCode'], ['网点名称:', 'acctName'], ['经销商编码:', 'acctParentCode'], ['经销商名称:', 'acctParentName'], ['适用价目表:', 'priceListName'],
        ['通路类型:', 'accessType', { lov: 'QZ_ACC_TYPE' }], ['终端类型:', 'terminalType', { lov: 'QZ_ACC_CHANNELE' }],
        ['网点等级:', 'dotGrade', { lov: 'QZ_ACC_LEVEL' }],
        { title: '基本信息' },
        ['联系人姓名:', 'fstContactName'], ['联系人电话:', 'fstContactPhone'], ['省/直辖市:', 'province'], ['地级市:', 'city'],
        ['区/县:', 'district'], ['详细地址:', 'address'],
        ['是否为尼尔森数据:', 'asnesFlag', { lov: 'S_IF' }], ['状态:', 'acctStatus', { lov: 'QZ_ACC_COOPERATION' }],
        { title: '修改信息' },
        ['网点名称:', `${was}AcctName`], ['省/直辖市:', `${was}Province`], ['地级市:', `${was}City`], ['区/县:', `${was}District`], ['详细地址:', address!],
        ['状态:', 'acctStatus', { lov: 'QZ_ACC_COOPERATION' }],
      ])
    },
  },
  order: {
    load: fetchOrder,
    goods: ({ OrderItemList }) => list(OrderItemList).map(inUnits),
    rows: viewRows<Rec>([
      { title: '订单信息' },
      ['订单编号:', 'orderNo'], ['订单类型:', 'orderType', { lov: 'QZ_SALES_ORDER_TYPE' }], ['审批状态:', 'flowStatus', { lov: 'FLOW_STATUS' }], ['门店名称:', 'dotName'],
      ['联系方式:', 'contactTel'], ['收货人:', 'contactName'], ['收货地址:', 'address'], ['备注说明:', 'comments'],
    ]),
  },
  dealer: {
    rows: (_, stack) => viewRows<Rec>([
      { title: '主要信息' },
      ['名称', 'acctName'], ['简称', 'simName'], ['区域', 'region', { lov: 'ACCT_REGION' }],
      ['省市区/县', 'province', { as: district }],
      ['乡镇城市', 'town'], ['经销商姓名', 'acctAgencyName'], ['经销商身份证信息', 'xAttr57'], ['电话号码', 'mobilePhone1'], ['传真号码', 'fax'], ['加盟日期', 'xAttr61'],
      { title: '基本信息' },
      ['授权编号', 'xAttr49'], ['城市等级', 'xAttr69', { lov: 'ACCT_CITY_RANK' }], ['总经销商', 'xAttr50'], ['经销关系说明', 'xAttr51'], ['销量保证金', 'xAttr55'],
      ['缴纳情况/异常说明', 'xAttr56'], ['法人代表', 'contactName'],
      { kind: 'show', label: '销售区域', click: ({ id }) => pick('saleRegion.multi.pick', stack, { currentSelectDealerId: String(id) }) },
      ['平台性质', 'xAttr59', { lov: 'ACCT_PLATFORM_NATURE' }], ['销售平台', 'xAttr60', { lov: 'ACCT_SALES_PLATFORM' }], ['类型', 'xAttr70', { lov: 'DEALER_TYPE' }],
      { kind: 'toggle', name: 'xAttr68', label: '是否现金客' },
      ['子类型', 'subAcctType', { lov: 'SUB_ACCT_TYPE' }], ['经销商状态', 'acctStatus', { lov: 'ACCT_STATUS' }], ['加盟档案编号', 'xAttr62'], ['创建人', 'firstName'],
      {
        kind: 'show', name: 'orgName', label: '组织',
        click: ({ id }) => pick('org.multi.pick', stack, { currentSelectDealerId: String(id), pickType: 'dealerPickOrg' }),
      },
      { kind: 'show', label: '价格表', click: ({ id }) => pick('priceList.multi.pick', stack, { currentSelectDealerId: String(id) }) },
      ['货币', 'currency', { lov: 'CURRENCY' }], ['解约日期', 'xAttr65'], ['解约档案编号', 'xAttr66'], ['解约原因', 'xAttr67'],
    ]),
  },
  shop: {
    rows: viewRows<Rec>([
      ['门店名称', 'acctName'], ['所属经销商', 'acctParentName'], ['门店面积', 'area', { as: (area) => (isEmpty(area) ? '' : `${String(area)}㎡`) }],
      ['手机号码', 'mobilePhone1'],
      ['省市区/县', 'province', { as: district }], ['详细地址', 'address'], ['位置类型', 'xAttr50', { lov: 'STORE_LOCATION_TYPE' }],
      ['联系人', 'contactName'], ['联系人电话', 'mobilePhone'], ['组织', 'orgName'], ['门店状态', 'acctStatus', { lov: 'ACCT_STATUS' }],
    ]),
  },
  direct: {
    goods: ({ lines }) => list(lines).map(inUnits),
    rows: viewRows<Rec>([
      ['订单编号', 'orderNo'], ['门店名称', 'acctName'], ['提交人', 'submitter'], ['提交时间', 'submitTime'], ['发货日期', 'shipDate'],
      ['订单金额', 'totalPrice', { as: cny }], ['备注', 'comments'],
    ]),
  },
  purchase: {
    goods: ({ lines }) => list(lines).map(({ prodName: name, qty, prodUnit }) => ({ name, count: `${String(qty ?? '')}${unitText(prodUnit)}` })),
    rows: viewRows<Rec>([
      ['经销商', 'acctName'], ['收货地址', 'receiveAddr'], ['要货日期', 'orderDay'], ['折前金额', 'beforeAmount', { as: cny }],
      ['折后金额', 'afterAmount', { as: cny }], ['备注', 'comments'],
    ]),
  },
  quote: {
    goods: ({ prodList }) => list(prodList).map(priced),
    rows: viewRows<Rec>([
      ['主题', 'quoteName'], ['客户', 'acctName'], ['联系人', 'contact'], ['联系电话', 'contactTel'], ['报价日期', 'newQuoteDate'], ['有效期至', 'validDate'],
      ['报价金额', 'quoteTotalAmount', { as: cny }], ['状态', 'quoteStatus'],
    ]),
  },
  opty: { rows: VIEWS.opty.rows as unknown as Rows<Rec>, goods: ({ prodList }) => list(prodList).map(priced) },
  agreement: { rows: VIEWS.agreement.rows as unknown as Rows<Rec> },
  service: { rows: VIEWS.service.rows as unknown as Rows<Rec> },
  credit: {
    rows: viewRows<Rec>([
      ['客户名称', 'accntName'], ['手机号', 'phoneNum'], ['证件号', 'certNum'], ['申请金额', 'applyAmount', { as: (amount) => `${cny(amount)}万` }], ['产品', 'prodName'],
      ['申请日期', 'applyDt'], ['征信状态', 'isApply'], ['预打分', 'isMark'],
    ]),
  },
  cost: { rows: applyRows as unknown as Rows<Rec> },
}

/** What a flow is about, or nothing once the user has been told why. */
export const fetchShown = (kind: RecordKind, flow: ApprovalFlow): Asked =>
  SHOWN[kind].load?.(flow) ?? fetchRecord('/mobile/approvalFlow/queryRecordByFlowId', { flowId: flow.id }, '查询审批明细出错')

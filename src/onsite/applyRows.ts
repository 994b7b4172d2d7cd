import { isEmpty } from '@/app/helpers'
import type { Row, Rows } from '@/forms/row'
import type { CostApply } from './costs'

type Application = CostApply & Record<string, unknown>

/** The facts of an application in their order. The other system spells some of their names so. */
const FACTS: [name: string, label: string, lovType?: string][] = [
  ['activityName', '计划名称:'],
  ['activityType', '计划类型:'],
  ['subjectName', '费用项目:'],
  ['activitySubType', '活动子类型:'],
  ['bigRegion', '大区:'],
  ['region', '区域:'],
  ['agency', '办事处/分公司:'],
  ['place', '网店省市区:'],
  ['acctCode', '经销商编码:'],
  ['acctParentName', '经销商名称:'],
  ['distributorErpId', '经销商erp编码:'],
  ['terminalType', '终端类型:', 'QZ_ACC_CHANNELE'],
  ['status', '状态:', 'QZ_ACC_COOPERATION'],
  ['storeCode', '终端网点编码:'],
  ['acctAgencyName', '终端网点名称:'],
  ['address', '网点地址:'],
  ['fstName', '网点业务员:'],
  ['empTel', '业务员电话:'],
  ['fstContactName', '网点联系人:'],
  ['fstContactPhone', '联系人电话:'],
  ['activityStartDate', '活动开始时间:'],
  ['activityEndDate', '活动结束时间:'],
  ['activityComments', '活动说明:'],
  ['expensePromotion', '活动描述:'],
  ['comments', '备注:'],
  ['crmComments', 'CRM备注:'],
  ['aurhorizedGuideNumber', '导购编制人数:'],
  ['brand', '品牌:'],
  ['bugQuantity', '购买基数:'],
  ['fkActivityId', '费用计划编号:'],
  ['fkCreatedBy', '费用记录创建人:'],
  ['fkUpdatedDate', '费控更新时间:'],
  ['fkApplyId', '费控活动编号:'],
  ['giftQuantity', '赠送基数:'],
  ['verificationWay', '兑付方式:'],
  ['displayAmount', '陈列数量:'],
  ['displayType', '陈列方式:'],
  ['displayWay', '陈列形式:'],
  ['displayArea', '陈列面积:'],
  ['displayExpense', '陈列金额:'],
  ['dgAmount', '导购人数:'],
  ['guideName', '导购姓名:'],
  ['guideTel', '导购电话:'],
  ['workPeriod', '导购在岗时间:'],
  ['guideType', '导购类型:'],
]

const placeOf = ({ province, city, district }: Application) => [province, city, district].filter(Boolean).join('')

/** What is empty, or a number that is 0, has no row. */
export const applyRows = FACTS.map(([name, label, lovType]): Row<Application> => {
  if (name === 'place') return { kind: 'show', label, as: placeOf, visible: (apply) => placeOf(apply) !== '' }
  return { kind: 'show', name, label, ...(lovType && { lovType }), visible: (apply) => !isEmpty(apply[name]) }
}) as Rows<CostApply>

import { isEmpty } from '@/app/helpers'
import { addressLine, type Line } from '@/components/rowLines'
import type { Rows, Title } from '@/forms/row'
import type { Account } from '@/services/account'
import { getlov } from '@/services/lov'

/** A dealer of the firm, or a KA customer. */
export interface Dealer extends Account {
  dealer1Grade?: string
  secContactName?: string
  secContactPhone?: string
  /** The chain that a KA customer belongs to, and its address. */
  xattr7?: string
  mainAddr?: string
}

export const dealerLines = (row: Dealer): Line[] => [
  { text: row.acctCode, end: [{ text: getlov(row.terminalType, 'QZ_ACC_CHANNELE') }, { text: row.dealer1Grade, tone: 'strong' }] },
  { text: row.acctName, name: true, cut: true, end: isEmpty(row.primaryPostnEmpName) ? [] : [{ text: row.primaryPostnEmpName, icon: 'user' }] },
  addressLine(
    [row.province, row.city, row.district, row.acctType === 'KA' ? row.mainAddr : row.address],
    !isEmpty(row.lat) && !isEmpty(row.lng),
  ),
]

/** `fold`: contacts and address show once their header is tapped. */
export const dealerRows = (acctType: 'Dealer' | 'KA', fold?: Title<Dealer>['fold']): Rows<Dealer> => [
  { kind: 'show', name: 'acctCode', label: '客户编码' },
  { kind: 'show', name: 'acctName', label: '客户名称' },
  { kind: 'show', name: 'xattr7', label: '所属系统', visible: acctType === 'KA' },
  { kind: 'show', name: 'priceListName', label: '适用价目表' },
  { kind: 'show', name: 'accessType', label: '通路类型', lovType: 'QZ_ACC_TYPE' },
  { kind: 'show', name: 'terminalType', label: '终端类型', lovType: 'QZ_ACC_CHANNELE' },
  { kind: 'show', name: 'acctStatus', label: '状态', lovType: 'QZ_ACC_COOPERATION' },
  { title: '联系人信息', ...(fold && { fold }) },
  { kind: 'show', name: 'fstContactName', label: '联系人姓名1' },
  { kind: 'show', name: 'fstContactPhone', label: '联系人电话1' },
  { kind: 'show', name: 'secContactName', label: '联系人姓名2' },
  { kind: 'show', name: 'secContactPhone', label: '联系人电话2' },
  { title: '主要地址信息', ...(fold && { fold }) },
  { kind: 'show', name: 'province', label: '省/直辖市' },
  { kind: 'show', name: 'city', label: '地级市' },
  { kind: 'show', name: 'district', label: '区/县' },
  { kind: 'show', name: acctType === 'KA' ? 'mainAddr' : 'address', label: '主要地址' },
]

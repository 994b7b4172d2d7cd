import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty, isNumber, isTelephoneNumber } from '@/app/helpers'
import type { Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import { homepageNavigator } from '@/navigation/container'
import { emptyBelow } from '@/pickers/areaFilter'
import { pick } from '@/pickers/protocol'
import type { Account } from '@/services/account'

/** An outlet or KA store with all that its form holds. */
export interface Outlet extends Account {
  asnesFlag?: string
  /** 'BaiDu': made from a place on the map. */
  acctSource?: string
  distributorErpAddrId?: string
  distributorErpCode?: string
  distributorErpId?: string
  /** The chain that a KA store belongs to. */
  xattr7?: string
}

/** An outlet buys from a dealer, at the prices of one of his lists. A KA store belongs to a KA customer and needs no list. */
const KINDS = {
  Store: { parentType: 'Dealer', parent: '经销商', label: '经销商', status: '状态' },
  KAStore: { parentType: 'KA', parent: 'KA客户', label: '客户', status: '网点状态' },
} as const
export type OutletKind = keyof typeof KINDS

/** What the map tells of a place is not for the user to change. */
const isFromMap = ({ isNew, acctSource }: Outlet): boolean => Boolean(isNew) && acctSource === 'BaiDu'
const isStored = ({ isNew }: Outlet): boolean => !isNew

/** The form of an outlet, or of a new KA store. */
export function formRows(kind: OutletKind): Rows<Outlet> {
  const { parentType, parent, label, status } = KINDS[kind]
  const needsPrices = kind === 'Store'

  async function chooseParent(account: Outlet) {
    const inputs = { currentSelectDealer: account.acctParentId, pickDealerListName: parent }
    const row = await pick('dealer.pick', homepageNavigator, inputs, { acctType: parentType })
    if (row) Object.assign(account, { acctParentId: row.acctId, acctParentCode: row.acctCode, acctParentName: row.acctName })
  }

  async function choosePrices(account: Outlet) {
    if (needsPrices && isEmpty(account.acctParentId)) return showAlert('请选择父客户！')
    const row = await pick('price.table.pick', homepageNavigator, { currentSelectAccntId: account.acctParentId })
    if (row) Object.assign(account, { priceListId: row.priceListId, priceListName: row.priceListName })
  }

  const typed = { required: true, placeholder: '请输入' }
  const chosen = { required: true, placeholder: '请选择' }
  return [
    { kind: 'show', name: 'acctCode', label: '网点编码', required: true, placeholder: '', visible: isStored },
    { kind: 'text', name: 'acctName', label: '网点名称', ...typed, readOnly: isFromMap },
    { kind: 'show', name: 'acctParentCode', label: `${label}编码` },
    { kind: 'pick', name: 'acctParentName', label: `${label}名称`, ...chosen, pick: chooseParent },
    { kind: 'pick', name: 'priceListName', label: '适用价目表', ...chosen, required: needsPrices, pick: choosePrices },
    { kind: 'show', name: 'accessType', label: '通路类型', lovType: 'QZ_ACC_TYPE' },
    { kind: 'lov', name: 'terminalType', label: '终端类型', lovType: 'QZ_ACC_CHANNELE', ...chosen, pickRequired: true },
    { kind: 'lov', name: 'dotGrade', label: '网点等级', lovType: 'QZ_ACC_LEVEL', placeholder: '请选择', pickRequired: true },
    { kind: 'show', name: 'visitedCount', label: '网点拜访次数', as: ({ visitedCount }) => String(visitedCount ?? ''), visible: isStored },
    { kind: 'text', name: 'fstContactName', label: '联系人姓名', ...typed },
    { kind: 'text', name: 'fstContactPhone', label: '联系人电话', ...typed, inputmode: 'tel' },
    { kind: 'area', name: 'province', label: '省/直辖市', level: 'lov_Province', parent: 'country', ...chosen, readOnly: isFromMap },
    { kind: 'area', name: 'city', label: '地级市', title: '市', level: 'lov_City', parent: 'province', ...chosen, readOnly: isFromMap },
    { kind: 'area', name: 'district', label: '区/县', level: 'lov_County', parent: 'city', ...chosen, readOnly: isFromMap },
    { kind: 'text', name: 'address', label: '详细地址', ...typed, readOnly: isFromMap },
    {
      kind: 'lov', name: 'asnesFlag', label: '是否为尼尔森数据', title: '是否安森尼尔森', lovType: 'S_IF', ...chosen, pickRequired: true,
    },
    { kind: 'show', name: 'acctStatus', label: status, lovType: 'QZ_ACC_COOPERATION' },
  ]
}

/** A KA store is the office's to change. */
export const kaStoreRows: Rows<Outlet> = [
  { kind: 'show', name: 'distributorErpAddrId', label: 'ERP站点ID' },
  { kind: 'show', name: 'distributorErpCode', label: 'ERP客户编码' },
  { kind: 'show', name: 'acctCode', label: '网点编码' },
  { kind: 'show', name: 'acctName', label: '网点名称' },
  { kind: 'show', name: 'acctParentCode', label: '客户编码' },
  { kind: 'show', name: 'acctParentName', label: '客户名称' },
  { kind: 'show', name: 'xattr7', label: '所属系统' },
  { kind: 'show', name: 'priceListName', label: '适用价目表' },
  { kind: 'show', name: 'accessType', label: '通路类型', lovType: 'QZ_ACC_TYPE' },
  { kind: 'show', name: 'terminalType', label: '终端类型', lovType: 'QZ_ACC_CHANNELE' },
  { kind: 'show', name: 'province', label: '省/直辖市' },
  { kind: 'show', name: 'city', label: '地级市' },
  { kind: 'show', name: 'district', label: '区/县' },
  { kind: 'show', name: 'address', label: '详细地址' },
  { kind: 'show', name: 'asnesFlag', label: '是否为尼尔森数据', lovType: 'S_IF' },
  { kind: 'show', name: 'acctStatus', label: '状态', lovType: 'QZ_ACC_COOPERATION' },
]

/** What depends on another field goes as soon as that one changes. */
export function followChanges(account: Outlet): void {
  emptyBelow(account)
  watch(() => account.acctParentId, () => Object.assign(account, { priceListId: '', priceListName: '' }), { flush: 'sync' })
}

/** Why an account can't be changed in this state. */
const CLOSED = { BA: '正在审批中！', INACTIVE: '该网点已申请停用', N: '该网点是无效网点' }

/** What a save asks for, in this order. The texts are as users know them. */
export const formChecks = (kind: OutletKind): Check<Outlet>[] => [
  { field: 'acctName', text: '请输入网点名称' },
  { field: 'acctParentName', text: `请选择${KINDS[kind].parent}` },
  ...(kind === 'Store' ? [{ field: 'priceListName', text: '请输选择价目表' } as const] : []),
  { field: 'terminalType', text: '请输选择终端类型' },
  { field: 'fstContactName', text: '请输入联系人姓名' },
  { field: 'fstContactPhone', text: '请输入联系人号码' },
  {
    field: 'fstContactPhone',
    wrong: ({ fstContactPhone: phone }) => !isNumber(phone) && !isTelephoneNumber(phone),
    text: '请输入正确的手机号或电话号',
  },
  { field: 'province', text: '请选择省/直辖市' },
  { field: 'city', text: '请选择市' },
  { field: 'district', text: '请选择区/县' },
  { field: 'address', text: '请输入详细地址' },
  ...Object.entries(CLOSED).map(([status, text]) => ({ wrong: ({ acctStatus }: Outlet) => acctStatus === status, text })),
]

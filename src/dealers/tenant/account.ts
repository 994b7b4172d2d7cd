import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { runAction } from '@/services/action'

/** What dealers and stores of the tenant edition have in common. A regional manager registers them and submits them for review. */
export interface TenantAccount {
  id: string
  acctCode?: string
  acctName?: string
  acctType?: 'DEALER1' | 'STORE'
  acctStatus?: string
  /** 'new' until it was saved. */
  dataOperationType?: string
  country?: string
  province?: string
  city?: string
  district?: string
  address?: string
  orgId?: string
  orgName?: string
  empId?: string
  postnId?: string
  contactId?: string
  contactName?: string
  mobilePhone?: string
  mobilePhone1?: string
}

export const isNew = ({ dataOperationType }: Pick<TenantAccount, 'dataOperationType'>): boolean => dataOperationType === 'new'
export const isManager = (): boolean => root.user.postnType === 'Regional Manager'

/** What a new account has from the start. */
export function freshAccount(id: string, acctType: 'DEALER1' | 'STORE', acctStatus: string): TenantAccount {
  const { org_id: orgId, org_name: orgName, id: empId, postn_id: postnId } = root.user
  return { id, acctCode: id, dataOperationType: 'new', country: '中国', acctType, acctStatus, orgId, orgName, empId, postnId } as TenantAccount
}

/** Only managers submit, and only what waits for it. */
export function mayCommit({ acctStatus = '' }: TenantAccount, open: readonly string[], refused: string): boolean {
  const problem = isManager() ? !open.includes(acctStatus) && refused : '您没有提交审核权限！'
  if (problem) showAlert(problem)
  return !problem
}

export const saveAccount = <A extends TenantAccount>(body: A) =>
  runAction<A>({ path: '/mobile/account/upsert', body, refused: '保存失败:', failed: '系统错误！' })

export const commitAccount = <A extends TenantAccount>(body: A) =>
  runAction<A>({ path: `${ROOT.IP}/mobile/account/commitAccount`, body, refused: '提交失败:', failed: '系统错误！' })

export const deleteAccount = ({ id }: TenantAccount) =>
  runAction({ method: 'GET', path: '/mobile/account/deleteById', body: { id }, refused: '删除失败：', failed: '系统错误!' })

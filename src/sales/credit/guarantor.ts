import { loadsAnew } from '@/components/loadsAnew'
import type { Rows } from '@/forms/row'
import type { FormKind, ModuleForm, ModuleRecord, Opener } from '@/records/module'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { runQuery } from '@/services/query'
import type { Application } from './application'

/** Somebody who answers for the customer's loan. */
export interface Guarantor extends ModuleRecord {
  /** The application, which the server may not have yet. */
  headId?: string
  name?: string
  phone?: string
  relations?: string
  certType?: string
  certNum?: string
}

const REMOVE = { path: '/mobile/CreditApply/delBondsmanById', done: '已删除!', refused: '删除失败：', failed: '系统错误!' }

export const guarantorOf = ({ id: headId }: Application): FormKind<Guarantor> => ({
  menu: 'creditApply',
  record: 'bondsman',
  page: 'html/creditApply/add.bondsman',
  title: '添加担保者',
  fresh: () => ({ id: getId(), dataOperationType: 'new', headId }),
  rows: () => [
    { kind: 'text', name: 'name', label: '姓名', required: true, placeholder: '请输入姓名' },
    { kind: 'text', name: 'phone', label: '手机号', required: true, placeholder: '请输入手机号', inputmode: 'tel' },
    { kind: 'lov', name: 'relations', label: '与客户关系', lovType: 'RELATION_BY_ACCOUNT', placeholder: '请选择客户关系', pickRequired: true },
    { kind: 'lov', name: 'certType', label: '证件类型', required: true, lovType: 'CERTIFICATE_TYPE', placeholder: '请选择证件类型', pickRequired: true },
    { kind: 'text', name: 'certNum', label: '证件号', required: true, placeholder: '请输入证件号' },
  ],
  checks: [
    { field: 'name', text: '名称必填.' },
    { field: 'phone', text: '手机号必填.' },
    { field: 'certType', text: '证件类型必填.' },
    { field: 'certNum', text: '证件号必填.' },
  ],
  save: { path: '/mobile/CreditApply/addBondsman', refused: '添加失败：', failed: '系统错误!' },
  remove: REMOVE,
  actions: (form) => [form.saves()],
})

/** As the application shows them: they can be removed, not changed. */
export const SHOWN: Rows<Guarantor> = [
  { kind: 'show', name: 'name', label: '姓名' },
  { kind: 'show', name: 'phone', label: '手机号' },
  { kind: 'show', name: 'relations', label: '与客户关系', lovType: 'RELATION_BY_ACCOUNT' },
  { kind: 'show', name: 'certType', label: '证件类型', lovType: 'CERTIFICATE_TYPE' },
  { kind: 'show', name: 'certNum', label: '证件号' },
]

export interface Guarantors extends ModuleForm<Application> {
  bondsmanList: Guarantor[]
  /** They could not be loaded: that there are none says nothing. */
  hasFailed: boolean
  opener: Opener
  getBondsmanList(): Promise<void>
  addBondsman(): void
  delBondsmanById(id: string | undefined): Promise<void>
}

/** The guarantors of the application that is open. */
export function guarantorsController(screen: Guarantors): void {
  const { record, recordNavigator: stack } = screen
  const drop = (id: unknown) => {
    const at = screen.bondsmanList.findIndex((guarantor) => guarantor.id === id)
    if (at >= 0) screen.bondsmanList.splice(at, 1)
  }
  Object.assign(screen, {
    bondsmanList: [],
    hasFailed: false,
    async getBondsmanList() {
      const reply = await runQuery<Guarantor[]>({
        path: '/mobile/CreditApply/getBondsmanList', params: { headId: record.id }, refused: '查询失败：', failed: '系统错误!',
      })
      screen.hasFailed = !reply
      if (reply) screen.bondsmanList = reply.result ?? []
    },
    opener: { stack, reload: () => void screen.getBondsmanList(), removed: drop },
    addBondsman: () => stack.pushPage('html/creditApply/add.bondsman'),
    async delBondsmanById(id) {
      if (await runAction({ ...REMOVE, method: 'GET', body: { id } })) drop(id)
    },
  } satisfies Partial<Guarantors>)
  void screen.getBondsmanList()
  loadsAnew(screen.getBondsmanList)
}

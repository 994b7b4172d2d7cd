import { REMOVE, SAVE, type FormKind, type ModuleRecord } from '@/records/module'

interface BankCustomer extends ModuleRecord {
  acctName?: string
  company?: string
  position?: string
  mobilePhone?: string
  telephone?: string
  email?: string
}

/** A bank's customer, as his business card has made him. */
export const bankCustomers: FormKind<BankCustomer> = {
  menu: 'home',
  record: 'bankAccountItem',
  page: 'html/banking_account/bankAccntItemMain',
  created: 'rightplusmenuNewBankAccount',
  title: '客户详情',
  fresh: () => ({ dataOperationType: 'new' }),
  rows: () => [
    { kind: 'text', name: 'acctName', label: '姓名', required: true },
    { kind: 'text', name: 'company', label: '公司' },
    { kind: 'text', name: 'position', label: '职位' },
    { kind: 'text', name: 'mobilePhone', label: '手机', inputmode: 'tel' },
    { kind: 'text', name: 'telephone', label: '电话', inputmode: 'tel' },
    { kind: 'text', name: 'email', label: '邮箱', inputmode: 'email' },
  ],
  checks: [{ field: 'acctName', text: '请输入姓名!' }],
  save: { ...SAVE, path: '/mobile/BankAccnt/upsert' },
  remove: { ...REMOVE, path: '/mobile/BankAccnt/deleteById' },
}

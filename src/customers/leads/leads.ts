import { isPhoneNumber } from '@/app/helpers'
import { root } from '@/app/state'
import { NEW_PAGES, openNew } from '@/navigation/newRecords'
import type { RecordModule } from '@/records/module'
import { getlov } from '@/services/lov'
import { call, LEAD_LIST, LEADS, placeLine, writes, type Lead } from './lead'

/** The customer that a lead becomes. The server gives him his id. */
const customerOf = ({ companyName, contactName, mobilePhone, province, city, district, address }: Lead) => ({
  country: '中国', acctType: '普通客户', acctStatus: '正常', acctName: companyName, contactName, mobilePhone, province, city, district, address,
  dataOperationType: 'new', orgId: root.user.org_id,
})

export const leads: RecordModule<Lead> = {
  ...LEADS,
  menu: 'clue',
  page: 'html/clue/clue.item',
  list: {
    ...LEAD_LIST,
    lookup: true,
    lines: (lead) => [{ text: lead.name, tags: [getlov(lead.followStatus, 'CLUE_FOLLOW_STATUS')] }, placeLine(lead)],
  },
  fresh: (from) => ({
    dataOperationType: 'new', country: '中国', followStatus: '新建', orgId: root.user.org_id, postnId: root.user.postn_id,
    ...(from === 'plus' && { createdBy: root.user.id }),
  }),
  rows: () => [
    { kind: 'text', name: 'name', label: '线索名称', required: true, clearable: true },
    { kind: 'lov', name: 'followStatus', label: '线索状态', lovType: 'CLUE_FOLLOW_STATUS', required: true, pickRequired: true },
    { kind: 'text', name: 'companyName', label: '公司名称', required: true, clearable: true },
    { kind: 'text', name: 'contactName', label: '联系人', required: true, clearable: true },
    { kind: 'text', name: 'mobilePhone', label: '电话', required: true, inputmode: 'tel', placeholder: '请输入' },
    { kind: 'lov', name: 'sex', label: '性别', lovType: 'GENDER' },
    { kind: 'text', name: 'qqNum', label: 'QQ', inputmode: 'tel', placeholder: '请输入' },
    { kind: 'number', name: 'price', label: '价格' },
    { kind: 'number', name: 'income', label: '收入' },
    { kind: 'lov', name: 'source', label: '线索来源', lovType: 'CLUE_SOURCE', required: true },
    { kind: 'address', name: 'province', label: '省、市、区/县', required: true },
    { kind: 'text', name: 'address', label: '详细地址', required: true, clearable: true, placeholder: '请输入' },
  ],
  checks: [
    { field: 'name', text: '请输入线索名称!' },
    { field: 'companyName', text: '请输入公司名称!' },
    { field: 'contactName', text: '请输入联系人!' },
    { field: 'mobilePhone', text: '请输入联系人电话!' },
    { field: 'mobilePhone', wrong: ({ mobilePhone }) => isPhoneNumber(mobilePhone), text: '电话号码格式错误，请输入正确的11位手机号码!' },
    { field: 'source', text: '请选择线索来源!' },
    { field: 'province', text: '请选择所在省、市、区/县!' },
    { field: 'address', text: '请输入详细地址!' },
  ],
  actions: (form) => [
    call(form),
    form.removes(),
    form.does({
      text: '生成客户', path: '/mobile/account/clueToAccount', done: '客户生成成功!', refused: '客户生成失败:', failed: '系统错误！',
      disabled: form.isNew, unchecked: true, keeps: true, body: customerOf, then: ({ result }) => openNew(...NEW_PAGES['vrl-crmNewAccount'], result),
    }),
    writes(form),
    form.saves(),
  ],
}

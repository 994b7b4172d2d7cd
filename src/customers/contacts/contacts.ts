/*
 * Describes the standard contact module as data and small functions, which the module controllers
 * for list and form are given to work with. The list part says where to search, how a row reads
 * and how a contact is begun; the form part gives rows, checks, server paths and actions. Its
 * functions read root and the form when they are called, so the user and settings of that moment
 * count.
 */
import { isPhoneNumber } from '@/app/helpers'
import { root } from '@/app/state'
import { getPhoto } from '@/photos/cardScan'
import { pickCustomer } from '@/pickers/customer'
import { askNewContact } from '@/pickers/newContact'
import { REMOVE, SAVE, type RecordModule } from '@/records/module'
import { call, leaveCustomer, superior, type Contact } from './contact'

export const contacts: RecordModule<Contact> = {
  menu: 'contact',
  record: 'contactItem',
  page: 'html/contact/contact.item',
  created: 'rightplusmenuNewContact',
  callback: 'initContactCallback',
  list: {
    path: '/mobile/contact/queryByExamplePage',
    searchModel: 'contactList',
    // Where scanning is offered, the position ends the first line and the phone number is the
    // second. Otherwise the customer fills the second line with the number at its end.
    lines: (row) =>
      root.showScanButton
        ? [{ text: row.contactsName, end: [row.position ?? ''] }, row.mobilePhone ?? '']
        : [row.contactsName ?? '', { text: row.acctName, end: [row.mobilePhone ?? ''] }],
    // The scan entry carries the list's own initData as callback. Without the scan button an empty
    // array goes to the dialog and only its own choices remain.
    create({ openNew, listNavigator: navigator, initData: callback }) {
      const scan = { text: '扫描名片', run: () => getPhoto({ navigator, from: 'contact', callback }) }
      askNewContact(openNew, root.showScanButton ? [scan] : [])
    },
  },
  title: '联系人详情',
  // A contact begun from 'plus' also carries createdBy. For other origins the condition is false,
  // and spreading false adds nothing.
  fresh: (from) => ({
    isEffective: 'Y', dataOperationType: 'new', orgId: root.user.org_id, postnId: root.user.postn_id, ...(from === 'plus' && { createdBy: root.user.id }),
  }),
  rows: (form) => [
    {
      kind: 'pick', name: 'acctName', label: '客户', visible: () => Boolean(form.list?.hasCreated),
      // The superior belongs to the former customer, so leaveCustomer is handed along for the case
      // that another one is chosen. Picking the same customer again keeps him.
      pick: (contact) => pickCustomer(contact, ['acctId', 'acctName'], form.recordNavigator, () => leaveCustomer(contact)),
    },
    { kind: 'text', name: 'contactsName', label: '姓名', required: true, clearable: true },
    { kind: 'text', name: 'position', label: '职位', clearable: true },
    { kind: 'text', name: 'department', label: '所在部门' },
    { kind: 'text', name: 'mobilePhone', label: '移动电话', required: true, clearable: true, inputmode: 'tel' },
    { kind: 'text', name: 'fixedPhone', label: '固定电话', clearable: true, inputmode: 'tel' },
    { kind: 'text', name: 'qqNum', label: 'QQ号', inputmode: 'tel' },
    { kind: 'text', name: 'wechatNum', label: '微信号' },
    { kind: 'text', name: 'fax', label: '传真' },
    { kind: 'text', name: 'email', label: '邮件', inputmode: 'email' },
    { kind: 'text', name: 'latestPosition', label: '最新职位' },
    superior(form, '上级联系人'),
    { kind: 'pick', label: '联系人关系图', pick: () => form.recordNavigator.pushPage('html/contact/contact.relation.schame') },
    { kind: 'lov', name: 'contactsType', label: '类型', lovType: 'CONTACTS_TYPE', title: '联系人类型', pickRequired: true, placeholder: '请选择' },
    { kind: 'toggle', name: 'isEffective', label: '是否有效' },
    { kind: 'textarea', name: 'hobby', label: '兴趣爱好', rowNum: 3 },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'contactsName', text: '请输入联系人名称!' },
    { field: 'mobilePhone', wrong: ({ mobilePhone }) => isPhoneNumber(mobilePhone), text: '电话号码格式错误，请输入正确的11位手机号码!' },
  ],
  save: { ...SAVE, path: '/mobile/contact/contactsInsertOrUpdate' },
  remove: { ...REMOVE, path: '/mobile/contact/deleteById' },
  // The record is read on each call, so the call action gets the numbers of the record that the
  // form holds then.
  actions: (form) => [call(form.record), form.removes(), form.saves()],
}

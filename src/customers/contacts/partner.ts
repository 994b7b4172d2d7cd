/*
 * Describes the partner edition of the contact module, which uses the same server paths as the
 * standard one but requires a customer and asks for more about the person. The customer row fills
 * the ids and, from the picked account, the two rows that are only shown. The rows about the
 * person are a function of their own, which needs no more of a form than its recordNavigator.
 */
import { isPhone } from '@/app/config'
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { pickCustomer } from '@/pickers/customer'
import { askNewContact } from '@/pickers/newContact'
import { REMOVE, SAVE, type ModuleForm, type RecordModule } from '@/records/module'
import { call, leaveCustomer, superior, type Contact } from './contact'

/** Partners know more of a person, and always which customer he belongs to. */
export interface PartnerContact extends Contact {
  gender?: string
  postnLevel?: string
  idCardNum?: string
  placeOfOrigin?: string
  birthday?: string
  marry?: string
  childrenNum?: string
  /**
   * Picked from the list of values IS_EFFECTIVE, while isEffective itself is a toggle.
   */
  isDicisionMaker?: string
  /**
   * Taken from the picked customer and only shown on the form.
   */
  salesMan?: string
  /**
   * The picked customer's orgName under another name.
   */
  accntOrgName?: string
}

/** What is kept of a person, whichever customer he belongs to. */
export const personRows = (form: Pick<ModuleForm<Contact>, 'recordNavigator'>): Row<PartnerContact>[] => [
  { kind: 'toggle', name: 'isEffective', label: '是否有效' },
  { kind: 'text', name: 'contactsName', label: '姓名', required: true },
  { kind: 'lov', name: 'gender', label: '性别', lovType: 'GENDER' },
  { kind: 'text', name: 'department', label: '部门' },
  { kind: 'text', name: 'postnLevel', label: '级别' },
  { kind: 'text', name: 'mobilePhone', label: '移动电话', required: true, inputmode: 'tel' },
  { kind: 'text', name: 'fixedPhone', label: '固定电话', inputmode: 'tel' },
  { kind: 'text', name: 'email', label: '邮箱', inputmode: 'email' },
  { kind: 'text', name: 'qqNum', label: 'QQ号', inputmode: 'tel' },
  { kind: 'text', name: 'wechatNum', label: '微信号' },
  { kind: 'text', name: 'idCardNum', label: '身份证号' },
  { kind: 'text', name: 'placeOfOrigin', label: '籍贯' },
  { kind: 'date', name: 'birthday', label: '生日' },
  { kind: 'lov', name: 'marry', label: '婚姻状况', lovType: 'IS_MARRY' },
  { kind: 'text', name: 'childrenNum', label: '子女数量' },
  { kind: 'lov', name: 'isDicisionMaker', label: '是否决策人', lovType: 'IS_EFFECTIVE' },
  superior(form, '父联系人'),
]

/**
 * The record name, the created event and the search model equal those of the standard module; menu
 * and page differ. The customer check looks at acctId rather than the acctName on show, so a name
 * without an id does not pass. The phone number only has to be there, its form is not checked.
 */
export const partnerContacts: RecordModule<PartnerContact> = {
  menu: 'vrl-contact',
  record: 'contactItem',
  page: 'html/vrl-contact/contact.item',
  created: 'rightplusmenuNewContact',
  list: {
    path: '/mobile/contact/queryByExamplePage',
    searchModel: 'contactList',
    // Differs from the standard module only without the scan button: the number then ends the
    // first line and the customer stands alone in the second.
    lines: (row) =>
      root.showScanButton
        ? [{ text: row.contactsName, end: [row.position ?? ''] }, row.mobilePhone ?? '']
        : [{ text: row.contactsName, end: [row.mobilePhone ?? ''] }, row.acctName ?? ''],
    // On a phone the user is first asked how to make the contact; elsewhere the form opens at
    // once. No scan entry is passed, whatever root.showScanButton says.
    create: ({ openNew }) => (isPhone() ? askNewContact(openNew) : openNew()),
  },
  title: '联系人详情',
  // The two lov fields start as empty strings instead of being absent. As in the standard module,
  // createdBy is added only for 'plus'.
  fresh: (from) => ({
    isEffective: 'Y', dataOperationType: 'new', orgId: root.user.org_id, postnId: root.user.postn_id, marry: '', isDicisionMaker: '',
    ...(from === 'plus' && { createdBy: root.user.id }),
  }),
  // The customer row has no visible condition here, so it also shows for contacts that already
  // exist.
  rows: (form) => [
    {
      kind: 'pick', name: 'acctName', label: '所属客户', required: true,
      async pick(contact) {
        const account = await pickCustomer(contact, ['acctId', 'acctName'], form.recordNavigator, () => leaveCustomer(contact))
        // An undefined result leaves both fields as they were. A null one empties them, since
        // account?.salesMan ?? '' gives '', so nothing of the former customer remains beside the
        // new choice.
        if (account !== undefined) Object.assign(contact, { salesMan: account?.salesMan ?? '', accntOrgName: account?.orgName ?? '' })
      },
    },
    ...personRows(form),
    { kind: 'show', name: 'accntOrgName', label: '所属组织' },
    { kind: 'show', name: 'salesMan', label: '销售人员' },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'acctName', wrong: ({ acctId }) => isEmpty(acctId), text: '请选择所属客户!' },
    { field: 'contactsName', text: '请输入姓名!' },
    { field: 'mobilePhone', text: '请输入移动电话!' },
  ],
  save: { ...SAVE, path: '/mobile/contact/contactsInsertOrUpdate' },
  remove: { ...REMOVE, path: '/mobile/contact/deleteById' },
  actions: (form) => [call(form.record), form.removes(), form.saves()],
}

import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { Line } from '@/components/rowLines'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import { cny } from '@/filters'
import type { Action } from '@/forms/actions'
import { linesTotal, takePriceQty, takeProducts, type ProductLine } from '@/goods/productLines'
import type { FilterName } from '@/lists/toolbar/listToolbar'
import { openNew } from '@/navigation/newRecords'
import type { ApproverQuestion } from '@/pickers/approver.controller'
import type { PriceQty } from '@/pickers/priceQty'
import { pickCustomer } from '@/pickers/customer'
import { openChooser, pick } from '@/pickers/protocol'
import type { Activity } from '@/records/activity'
import { filteredList, type Filtered } from '@/records/filtered'
import { followUps, type FollowUps } from '@/records/followUps'
import { REMOVE, SAVE, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { getlov } from '@/services/lov'

declare module '@/app/events' {
  interface AppEvents {
    OptyChangePriceQty: PriceQty
  }
}

interface OpportunityLine extends ProductLine {
  optyId: string
}

/** Something that a customer may buy, and how far the talks about it are. */
export interface Opportunity extends ModuleRecord {
  optyName?: string
  optyAddr?: string
  accntId?: string
  accnt?: string
  stage?: string
  source?: string
  status?: string
  amount?: number | string
  /** The chance in percent. */
  rate?: string
  typeCd?: string
  startDt?: string
  optyDt?: string
  contactId?: string | undefined
  contact?: string | undefined
  empId?: string
  emp?: string
  postnId?: string
  postn?: string
  orgId?: string
  org?: string
  prodRequire?: string
  deliverAddr?: string
  deadline?: string
  submitDt?: string
  comments?: string
  prodList?: OpportunityLine[]
  optyTotalAmount?: number
  createdBy?: string
}

/** A module whose list can be sorted, and filtered by these. */
export interface ListedModule<R extends Opportunity> extends RecordModule<R> {
  filters: FilterName[]
  /** The list says in which direction it is sorted. */
  arrows?: true
}

export type Form = ModuleForm<Opportunity>
export interface OpportunityForm extends Form {
  security: string
  activities: Filtered<Activity, object>
  followUps: FollowUps
}

/** What the tabs work on. */
function prepare(given: Form): void {
  const form = given as OpportunityForm
  // "+" may hand over another record later: all of this asks each time which one is open.
  if (!Object.hasOwn(form, 'followUps')) {
    form.followUps = followUps({ type: 'opty', id: () => form.record.id, name: () => form.record.optyName, stack: form.recordNavigator })
    form.security = form.list ? form.security : 'my'
    form.activities = filteredList({
      path: '/mobile/activity/queryActivityList', waits: true, defaults: () => ({}), params: () => ({ optyId: form.record.id, security: form.security }),
    })
    on('OptyChangePriceQty', (answer) => takePriceQty(form.record.prodList ?? [], answer))
    const total = () => form.record.prodList && linesTotal(form.record.prodList)
    watch(total, (sum) => void (sum !== undefined && (form.record.optyTotalAmount = sum)), { immediate: true, flush: 'sync' })
  }
  if (!form.isNew) void form.followUps.load(false)
}

/** A new one belongs to the user. */
export function freshOpportunity(stage: string, rate: string): Opportunity {
  const { id: empId, name: emp, postn_id: postnId, postn_name: postn, org_id: orgId, org_name: org } = root.user
  return {
    id: getId(), dataOperationType: 'new', createdBy: empId, stage, rate, status: 'New', empId, emp, postnId, postn, orgId, org,
  } as Opportunity
}

export const amountLine = ({ amount, accnt = '' }: Opportunity): Line => ({ text: cny(amount), tone: 'bad', end: [accnt] })

/** What all editions have in common. */
export const OPPORTUNITIES = {
  record: 'optyItem',
  list: {
    path: '/mobile/opty/queryByExamplePage',
    searchModel: 'opty',
    lines: (row: Opportunity): Line[] => [{ text: row.optyName, cut: true, tags: [getlov(row.stage, 'OPTY_STAGE')] }, amountLine(row)],
  },
  title: ({ optyName }) => optyName || '新建商机',
  opened: prepare,
  save: { ...SAVE, path: '/mobile/opty/upsert' },
  remove: { ...REMOVE, path: '/mobile/opty/deleteById' },
} satisfies Partial<RecordModule<Opportunity>>

export const TABS = {
  followUps: (form: Form): DetailTab => ({ name: '跟进', iconValue: 'edit', url: 'html/opty/opty.flow.up', initFunction: (form as OpportunityForm).followUps.load }),
  activities: (form: Form): DetailTab => ({ name: '活动', iconValue: 'flag', url: 'html/opty/activity.list', initFunction: (form as OpportunityForm).activities.find }),
  products: { name: '产品', iconValue: 'cart', url: 'html/opty/opty.prod.list' },
  photos: { name: '附件', iconValue: 'camera', url: 'html/opty/attachment.list' },
}

export async function chooseCustomer(opportunity: Opportunity, { recordNavigator }: Form): Promise<void> {
  const leave = () => Object.assign(opportunity, { contactId: '', contact: '', optyAddr: '', deliverAddr: '' })
  const customer = await pickCustomer(opportunity, ['accntId', 'accnt'], recordNavigator, leave)
  if (customer && isEmpty(opportunity.contactId)) Object.assign(opportunity, { contactId: customer.contactId ?? '', contact: customer.contactName ?? '' })
}

export async function chooseContact(opportunity: Opportunity, { recordNavigator }: Form): Promise<void> {
  if (isEmpty(opportunity.accntId)) return showAlert('请先选择客户.')
  const contact = await pick('contact.pick', recordNavigator, {
    ContactCurrentSelectAccntId: opportunity.accntId, currentSelectContact: opportunity.contactId, ContactPickRequired: false,
  })
  if (contact !== undefined) Object.assign(opportunity, { contactId: contact?.id ?? '', contact: contact?.contactsName ?? '' })
}

export async function chooseSalesman(opportunity: Opportunity, { recordNavigator }: Form): Promise<void> {
  const chosen = await pick('employee.pick', recordNavigator, { currentSelectEmp: opportunity.empId })
  if (chosen === undefined) return
  const { id: empId = '', name: emp = '', postnId = '', postnName: postn = '', orgId = '', orgName: org = '' } = chosen ?? {}
  Object.assign(opportunity, { empId, emp, postnId, postn, orgId, org })
}

async function addProducts({ record, recordNavigator }: Form): Promise<void> {
  const chosen = await pick('product.more.pick', recordNavigator, { pickListParamAccountId: record.accntId, currentSelectProdList: record.prodList })
  if (!chosen) return
  record.prodList ??= []
  takeProducts(record.prodList, chosen, { optyId: record.id! })
}

/** Lets the user say who approves; his choice submits the record again, and `menu` shows the outcome. */
function askApprover(reply: Envelope, menu: string, { record, recordNavigator }: Form): void {
  const { type, userId, nodeId } = reply as Envelope & Omit<ApproverQuestion, 'record'>
  openChooser(recordNavigator, 'html/pick/appro.user.pick', { record, type, userId, nodeId, menu })
}

/** The buttons at the foot. They stay below a record that is finished: it can still be ordered and followed up. */
export function actionsOf(form: Form, menu: string, generates: { unchecked?: true } = {}): Record<'add' | 'generate' | 'remove' | 'submit' | 'write' | 'save', Action> {
  const { isNew, record } = form
  const always = true
  return {
    add: { text: '添加产品', run: () => addProducts(form), always },
    generate: form.does({
      text: '生成订单', path: '/mobile/opty/optyGenerateOrder', done: '订单生成成功!', refused: '订单生成失败:', failed: '系统错误！', disabled: isNew, always,
      ...generates,
      // The order is the user's organisation's; the opportunity stays where it is.
      body: (opportunity) => ({ ...opportunity, orgId: root.user.org_id }),
      then: ({ result }) => openNew('html/order/order.new', 'optyGenerateOrderSuccess', result),
    }),
    remove: { ...form.removes(), always },
    submit: form.does({
      text: '提交', path: '/mobile/opty/optySubmitUpdate', done: '提交成功!', failed: '系统错误！', always,
      disabled: isNew || ['新建', '已拒绝'].includes(record.status ?? ''),
      refused(reason, reply) {
        if (!(reply as { mustSelectUser?: boolean }).mustSelectUser) return `提交失败:${reason}`
        askApprover(reply, menu, form)
        return reason
      },
      then() {
        form.list?.reload()
        form.leave()
      },
    }),
    write: { text: '写跟进', run: () => (form as OpportunityForm).followUps.write(), disabled: isNew, always },
    save: { ...form.saves('保存'), always },
  }
}

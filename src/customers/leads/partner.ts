import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { getNowDateShortn } from '@/app/helpers'
import { root, stillOpen } from '@/app/state'
import { gotoMenu } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import type { ModuleForm, RecordModule } from '@/records/module'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { notes } from '@/services/notes'
import { runQuery } from '@/services/query'
import { call, LEAD_LIST, LEADS, writes, type Lead } from './lead'

export interface PartnerLead extends Lead {
  code?: string
  /** Which channel, or who told of it. */
  sourceDetail?: string
  positionName?: string
  email?: string
  created?: string
  /** Who looks after it. His user id is the server's to tell. */
  postnUserName?: string
  postnUserId?: string
  orgName?: string
}

/** Sources that ask for more, by code and by text. */
const DETAILED = ['CHANNEL', '转介绍', 'REFERRAL', '渠道']

async function chooseSalesman(lead: PartnerLead, { recordNavigator }: ModuleForm<PartnerLead>) {
  const chosen = await pick('postn.emp.pick', recordNavigator, { currentSelectEmp: lead.postnId })
  if (chosen) Object.assign(lead, { postnUserName: chosen.name, postnId: chosen.id, orgName: chosen.orgName ?? '' })
}

/** A customer made from a lead, until his first opportunity is there too. */
interface Begun {
  accntId: string
  isStored?: boolean
}

/** By lead: until the opportunity is there no second customer is made of it, whatever happens to its form. */
const begunCustomers = notes<Begun>('begunCustomers')

/** Whether a customer is there whose code is his id; undefined where the server doesn't say. */
async function isStored(id: string): Promise<boolean | undefined> {
  const reply = await runQuery<{ id: string }[]>({
    path: '/mobile/account/queryByExamplePage', params: { searchText: id }, refused: '请求失败：', failed: '系统错误！',
  })
  return reply && (reply.result ?? []).some((customer) => customer.id === id)
}

async function storeCustomer(lead: PartnerLead, id: string, isRepeated: boolean): Promise<'there' | 'unsure' | 'absent'> {
  const { companyName, contactName, mobilePhone, province, city, district, address, postnId, orgId } = lead
  const body = {
    id, acctCode: id, acctStatus: 'POTENTIAL', acctName: companyName, contactName1: contactName, mobilePhone1: mobilePhone,
    province, city, district, address, postnId, orgId, dataOperationType: 'new',
  }
  let isUnsure = isRepeated
  let refusal: Envelope | undefined
  const reply = await runAction({
    path: '/mobile/account/upsert', body, failed: '系统错误！', unsure: () => (isUnsure = true), refused: (_, answer) => void (refusal = answer),
  })
  if (reply) return 'there'
  if (!refusal) return isUnsure ? 'unsure' : 'absent'
  // A repetition may be refused because he is there, and changed by others since. A colleague's customers are out of sight: what
  // comes of the opportunity tells.
  const isThere = isRepeated && (refusal.outdated || postnId !== root.user.postn_id || (await isStored(id)))
  if (isThere === undefined) return 'unsure'
  if (!isThere) showAlert(`客户生成失败:${refusal.message ?? ''}`)
  return isThere ? 'there' : 'absent'
}

/** Makes a lead a possible customer with a first opportunity. Once he is stored, a further attempt repeats the opportunity alone. */
function conversion(): (lead: PartnerLead) => Promise<void> {
  let begun: Begun | undefined
  const isOpen = stillOpen()
  const forget = (clueId: string) => {
    begun = undefined
    return begunCustomers.drop(clueId)
  }
  return oneAtATime(async (lead) => {
    const { name, postnId, orgId, postnUserId } = lead
    const clueId = lead.id!
    const former = begun ?? (await begunCustomers.read(clueId))
    begun = former ?? { accntId: getId() }
    const { accntId } = begun
    if (!begun.isStored) {
      await begunCustomers.write(clueId, begun)
      const state = await storeCustomer(lead, accntId, Boolean(former))
      if (state === 'absent') await forget(clueId)
      if (state !== 'there') return
      begun.isStored = true
      await begunCustomers.write(clueId, begun)
    }
    const opportunity = { optyName: name, accntId, stage: '初步接洽', postnId, orgId, clueId, startDt: getNowDateShortn(30), empId: postnUserId }
    let isGone = false
    const made = await runAction({
      path: '/mobile/opty/upsert', about: lead, body: opportunity, failed: '系统错误！',
      refused(reason, { gone }) {
        isGone = Boolean(gone)
        return `商机生成失败:${reason}`
      },
    })
    // Where the customer was deleted meanwhile, the next attempt makes another one.
    if (made || isGone) await forget(clueId)
    if (!made || !isOpen()) return
    gotoMenu('vorlani_opty')
    showAlert('商机生成成功!')
  })
}

interface PartnerLeadForm extends ModuleForm<PartnerLead> {
  convert(lead: PartnerLead): Promise<void>
}

export const partnerLeads: RecordModule<PartnerLead> = {
  ...LEADS,
  menu: 'vrl-clue',
  page: 'html/vrl-clue/clue.item',
  list: { ...LEAD_LIST, lines: ({ name }) => [{ text: name, cut: true }] },
  fresh() {
    const { org_id: orgId, org_name: orgName, postn_id: postnId, name: postnUserName } = root.user
    const id = getId()
    return { id, code: id, dataOperationType: 'new', country: '中国', followStatus: '新建', source: '', sex: '', orgId, orgName, postnId, postnUserName } as PartnerLead
  },
  opened(form) {
    LEADS.opened(form)
    Object.assign(form, { convert: conversion() } satisfies Partial<PartnerLeadForm>)
  },
  rows: (form) => [
    { kind: 'text', name: 'companyName', label: '客户名称', required: true, clearable: true },
    { kind: 'text', name: 'code', label: '线索编号', required: true },
    { kind: 'text', name: 'name', label: '线索名称', required: true },
    { kind: 'lov', name: 'followStatus', label: '跟进状态', lovType: 'CLUE_FOLLOW_STATUS', required: true, pickRequired: true },
    { kind: 'lov', name: 'source', label: '线索来源', lovType: 'CLUE_SOURCE', required: true, pickRequired: true },
    { kind: 'text', name: 'sourceDetail', label: '具体来源', visible: ({ source }) => DETAILED.includes(source ?? '') },
    { kind: 'address', name: 'province', label: '省、市、区/县' },
    { kind: 'text', name: 'address', label: '地址', clearable: true },
    { kind: 'number', name: 'price', label: '成本' },
    { kind: 'number', name: 'income', label: '收入' },
    { kind: 'text', name: 'contactName', label: '联系人姓名', required: true, clearable: true },
    { kind: 'lov', name: 'sex', label: '性别', lovType: 'GENDER' },
    { kind: 'text', name: 'mobilePhone', label: '电话', clearable: true, inputmode: 'tel' },
    { kind: 'text', name: 'positionName', label: '职位' },
    { kind: 'text', name: 'email', label: '邮箱', inputmode: 'email' },
    { kind: 'text', name: 'qqNum', label: 'QQ号码', inputmode: 'tel' },
    { kind: 'show', name: 'created', label: '创建时间', visible: () => !form.isNew },
    { kind: 'pick', name: 'postnUserName', label: '销售人员', required: true, pick: (lead) => chooseSalesman(lead, form) },
    { kind: 'show', name: 'orgName', label: '组织' },
  ],
  checks: [
    { field: 'companyName', text: '请输入客户名称!' },
    { field: 'code', text: '请输入线索编号!' },
    { field: 'name', text: '请输入线索名称!' },
    { field: 'source', text: '请选择线索来源!' },
    { field: 'contactName', text: '请输入联系人姓名!' },
    { field: 'postnUserName', wrong: ({ postnId }) => !postnId, text: '请选择销售人员!' },
  ],
  actions: (form) => [
    call(form),
    writes(form),
    { text: '生成商机', run: async () => (await form.keepTyped()) && (form as PartnerLeadForm).convert(form.record), disabled: form.isNew },
    form.removes(),
    form.saves(),
  ],
}

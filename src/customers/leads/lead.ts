/*
 * Holds what the lead modules share: the record type, the common module settings, the list query
 * and the actions for calling and for writing a follow-up. When a form is opened, the opened hook
 * attaches the follow-ups to it, and the action made by writes relies on finding them there.
 */
import { addressLine, type Line } from '@/components/rowLines'
import type { Action } from '@/forms/actions'
import { dial } from '@/platform/dialler'
import { followUps, type FollowUps } from '@/records/followUps'
import { REMOVE, SAVE, type ModuleForm, type ModuleRecord } from '@/records/module'

/** Somebody who may become a customer. */
export interface Lead extends ModuleRecord {
  name?: string
  followStatus?: string
  companyName?: string
  contactName?: string
  mobilePhone?: string
  sex?: string
  qqNum?: string
  price?: number | string
  income?: number | string
  source?: string
  country?: string
  province?: string
  city?: string
  district?: string
  address?: string
  orgId?: string
  postnId?: string
  createdBy?: string
}

export interface LeadForm<L extends Lead = Lead> extends ModuleForm<L> {
  followUps: FollowUps
}

/** What both editions have in common. */
export const LEADS = {
  record: 'clueItem',
  created: 'rightplusmenuNewClue',
  title: '线索详情',
  save: { ...SAVE, path: '/mobile/clue/clueInsertOrUpdate' },
  remove: { ...REMOVE, path: '/mobile/clue/deleteById' },
  opened(form: ModuleForm<Lead>): void {
    // The id and the name are functions, so they are read when needed: a new lead has no id to
    // offer until isNew is false.
    const notes = followUps({ type: 'clue', id: () => (form.isNew ? undefined : form.record.id), name: () => form.record.name, stack: form.recordNavigator })
    Object.assign(form, { followUps: notes } satisfies Partial<LeadForm>)
    void notes.load()
  },
} as const

export const LEAD_LIST = { path: '/mobile/clue/queryByExamplePage', searchModel: 'clueList' }

/**
 * Runs from the largest area down to the street.
 */
export const placeLine = ({ country, province, city, district, address }: Lead): Line => addressLine([country, province, city, district, address], false)

export const call = ({ record }: ModuleForm<Lead>): Action => ({ text: '打电话', run: () => dial(record.mobilePhone), always: true })
/**
 * The cast holds only after LEADS.opened has run for this form. disabled is worked out when the
 * action is built, so a form that has stopped being new needs its actions built again.
 */
export const writes = (form: ModuleForm<Lead>): Action => ({ text: '写跟进', run: () => (form as LeadForm).followUps.write(), disabled: form.isNew })

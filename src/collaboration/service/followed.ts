import type { PageFor } from '@/app/pages'
import type { Action } from '@/forms/actions'
import type { Row } from '@/forms/row'
import { followUps, type FollowUps } from '@/records/followUps'
import type { ModuleForm, ModuleRecord } from '@/records/module'

interface Served extends ModuleRecord {
  abstracts?: string
  acctName?: string
}

/** A form whose follow-ups lie on a page of their own. */
export interface FollowedForm extends Pick<ModuleForm<Served>, 'ItemPageIsReadOnly'> {
  followUps: FollowUps
  gotoServiceFlowUp(): void
}

/** For what a module's forms do when they get a record. `title` is what the writer calls such records. */
export function takeFollowUps(given: object, page: PageFor, title?: string): void {
  const form = given as ModuleForm<Served> & FollowedForm
  const { recordNavigator: stack } = form
  const notes = followUps({
    type: 'service', ...(title && { title }), id: () => (form.isNew ? undefined : form.record.id), name: () => form.record.abstracts || form.record.acctName, stack,
  })
  form.followUps = notes
  form.gotoServiceFlowUp = () => {
    void notes.load()
    stack.pushPage(page)
  }
}

/** The row that leads to them. */
export function followUpsRow<R extends Served>(form: ModuleForm<R>): Row<R> {
  const { followUps: notes, gotoServiceFlowUp } = form as unknown as FollowedForm
  return {
    kind: 'pick', label: '服务跟进', always: true, visible: () => !form.isNew,
    as: () => (notes.state.endMessage ? `${notes.list.length}条` : ''), pick: gotoServiceFlowUp,
  }
}

/** The buttons of such a form. */
export const followedActions = <R extends Served>(form: ModuleForm<R>, canDelete = true): Action[] => [
  { ...form.removes(), disabled: form.isNew || !canDelete },
  { text: '写跟进', run: (form as unknown as FollowedForm).followUps.write, disabled: form.isNew },
  form.saves(),
]

import { defineAsyncComponent } from 'vue'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { createPopover } from '@/platform/dialogs'
import { offersList, type Lov, type Region } from '@/services/lov'

declare module '@/app/state' {
  interface Shared {
    pickTitle: string
    /** Hides the row "不选择". */
    pickRequired: boolean
    /** The kind of value picker; the viewer of organisations reads here whose it shows. */
    pickType: LovKind | 'dealerPickOrg' | 'contactPickOrg'
    /** The record that the choice is written to, and its field; several are separated by commas. */
    currentRecord: object
    currentModel: string
    /** The rows offered. */
    data: readonly (Lov | Region)[]
  }
}

/** A value list, one level of the address, or province, city and county together. */
const KINDS = {
  lov: { page: 'lov.pick', parentOf: (row: Lov | Region) => (row as Lov).parentName },
  address: { page: 'address.pick', parentOf: (row: Lov | Region) => (row as Region).p },
  addressOne: { page: 'address.one.pick', parentOf: (row: Lov | Region) => (row as Region).p },
} as const

type LovKind = keyof typeof KINDS

type Rows = () => readonly (Lov | Region)[]

function prepare(...[kind, stack, offered, title, record, model, parent, required = false]: Parameters<typeof lovPick>): void {
  const rows = offered()
  Object.assign(root, {
    pickNavigator: stack,
    pickTitle: title,
    currentRecord: record,
    currentModel: model,
    pickType: kind,
    pickRequired: required,
    data: isEmpty(parent) ? rows : rows.filter((row) => KINDS[kind].parentOf(row) === parent),
  })
}

/**
 * Lets the user choose a value, which is written to the field `model` of the record. 'addressOne' takes
 * three or four fields, separated by commas: province, city, county and the address in the street.
 * Without any `rows` their list may not have come yet.
 */
export async function lovPick(
  kind: LovKind,
  stack: PageStack,
  rows: Rows,
  title: string,
  record: object,
  model: string,
  parent?: string,
  required?: boolean,
): Promise<void> {
  if (!rows().length && !(await offersList(kind === 'lov' ? 'lov' : 'address'))) return
  prepare(kind, stack, rows, title, record, model, parent, required)
  stack.pushPage(`html/pick/${KINDS[kind].page}`)
}

export const lovpickpopover = createPopover(defineAsyncComponent(() => import('./ValuePopover.vue')))

/** As `lovPick`, but a value list opens beside the tapped control. */
export function lovPick2(...given: [...Required<Parameters<typeof lovPick>>, event: Event]): void {
  const [kind, stack, rows, title, record, model, parent, required, event] = given
  if (kind !== 'lov') return void lovPick(kind, stack, rows, title, record, model, parent, required)
  prepare(kind, stack, rows, title, record, model, parent, required)
  lovpickpopover.show(event)
}

import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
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
type FieldOf<R> = Extract<keyof R, string>

/**
 * Lets the user choose a value, which is written to the field `model` of the record. 'addressOne' takes
 * three or four fields: province, city, county and the address in the street.
 * Without any `rows` their list may not have come yet.
 */
export async function lovPick<R extends object>(
  kind: LovKind,
  stack: PageStack,
  rows: Rows,
  title: string,
  record: R,
  model: FieldOf<R> | FieldOf<R>[],
  parent?: string,
  required = false,
): Promise<void> {
  if (!rows().length && !(await offersList(kind === 'lov' ? 'lov' : 'address'))) return
  const offered = rows()
  Object.assign(root, {
    pickNavigator: stack,
    pickTitle: title,
    currentRecord: record,
    currentModel: [model].flat().join(),
    pickType: kind,
    pickRequired: required,
    data: isEmpty(parent) ? offered : offered.filter((row) => KINDS[kind].parentOf(row) === parent),
  })
  stack.pushPage(`html/pick/${KINDS[kind].page}`)
}

import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { offersList, type Lov, type Region } from '@/services/lov'
import { openChooser } from './protocol'

declare module '@/app/state' {
  interface Shared {
    pickTitle: string
    /** Hides the row "不选择". */
    pickRequired: boolean
    /** Whose organisations their viewer shows. */
    pickType: 'dealerPickOrg' | 'contactPickOrg'
  }
}

/** A value to choose, and the record and field that it is written to. */
export interface ValueQuestion {
  title: string
  offered: readonly (Lov | Region)[]
  required: boolean
  record: object
  field: string
}

/** An address to choose, and the fields of the record for province, city, county and, where there is one, the street. */
export interface AddressQuestion {
  record: object
  fields: string[]
}

/** A value list, or one level of the address. */
const KINDS = {
  lov: { page: 'html/pick/lov.pick', parentOf: (row: Lov | Region) => (row as Lov).parentName },
  address: { page: 'html/pick/address.pick', parentOf: (row: Lov | Region) => (row as Region).p },
} as const

type Rows = () => readonly (Lov | Region)[]
type FieldOf<R> = Extract<keyof R, string>

/** Lets the user choose a value, which is written to this field of the record. Without any `rows` their list may not have come yet. */
export async function lovPick<R extends object>(
  kind: keyof typeof KINDS,
  stack: PageStack,
  rows: Rows,
  title: string,
  record: R,
  field: FieldOf<R>,
  parent?: string,
  required = false,
): Promise<void> {
  if (!rows().length && !(await offersList(kind))) return
  const { page, parentOf } = KINDS[kind]
  const offered = isEmpty(parent) ? rows() : rows().filter((row) => parentOf(row) === parent)
  openChooser(stack, page, { title, offered, required, record, field })
}

/** Lets the user choose province, city and county together. */
export async function pickAddress<R extends object>(stack: PageStack, record: R, fields: FieldOf<R>[]): Promise<void> {
  if (root.lov_Province.length || (await offersList('address'))) openChooser(stack, 'html/pick/address.one.pick', { record, fields })
}

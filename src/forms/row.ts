import type { DateType } from '@/components/fields/dateText'

type Field<R> = Extract<keyof R, string>
/** Holds always, never, or by what the record says. A rule may also read the screen it was written in. */
export type Rule<R> = boolean | ((record: R) => boolean)

interface Common<R> {
  label: string
  /** Marked as required; what keeps a save from going on without it are its checks. */
  required?: Rule<R>
  readOnly?: Rule<R>
  /** Can be used although the page is read-only. */
  always?: true
  /** The control is there, and a tap says that it is not allowed now. */
  disabled?: Rule<R>
  visible?: Rule<R>
  placeholder?: string
  /** Runs when the row is tapped. Nothing can be typed into such a row. */
  click?: (record: R) => unknown
  /** Run when the input is entered and left. */
  focus?: (record: R) => unknown
  blur?: (record: R) => unknown
}

interface Named<R> {
  /** The field of the record. */
  name: Field<R>
}

interface Shown<R> {
  /** The field holds a code of this value list; its text is shown. */
  lovType?: string
  /** The text to show where it isn't the field itself. */
  as?: (record: R) => unknown
}

/** Takes the choice back without a list. */
type Clear<R> = (record: R) => unknown

type Typed<R> = Common<R> &
  Named<R> &
  (
    | {
        kind: 'text'
        inputmode?: 'tel' | 'email' | 'url' | 'numeric' | 'decimal'
        maxlength?: number
        /** What remains of a typed text, at every key. */
        clean?: (text: string) => string
        clearable?: boolean
        unit?: string
        /** The text can also be taken from a list, which this opens. */
        choose?: () => unknown
      }
    /** `whole`: a stored fraction is shown without its decimals. */
    | { kind: 'number'; whole?: boolean; unit?: string }
    | { kind: 'amount' }
    /** `unbroken`: without line breaks. */
    | { kind: 'textarea'; rowNum?: number; maxlength?: number; unbroken?: true }
    | { kind: 'toggle'; trueValue?: string; falseValue?: string }
    | {
        kind: 'date'
        dateType?: DateType
        /** Bounds, for a field that has a value already. `true` is the moment of the tap. */
        min?: string | true
        max?: string
        /** Adds how far the day is from today. */
        xday?: boolean
        clearable?: boolean
      }
    /** A start date, and in the field `end` an end date, that can't pass each other. */
    | { kind: 'dates'; end: Field<R> }
    /** A stored code. `parent` is the field with the value that this list depends on. */
    | { kind: 'lov'; lovType: string; parent?: Field<R>; title?: string; pickRequired?: boolean; clear?: Clear<R> }
    /** One part of an address; it can be chosen once the part above it is known. */
    | { kind: 'area'; level: 'lov_Province' | 'lov_City' | 'lov_County'; parent: Field<R>; title?: string }
    /** Seven buttons from 0 to 100 per cent. `chosen` runs after a tap on one. */
    | { kind: 'percent'; chosen?: (record: R) => unknown }
  )

type Read<R> = Common<R> &
  Partial<Named<R>> &
  (
    | ({ kind: 'show' } & Shown<R>)
    /** Shows a text; the tap chooses a new value, unless the row is read-only. */
    | ({ kind: 'pick'; pick: (record: R) => unknown; clear?: Clear<R> } & Shown<R>)
    /** `province`, `city`, `district` and `address` of the record, or the fields that stand for them, chosen together. */
    | { kind: 'address'; fields?: Partial<Record<AddressPart, Field<R>>> }
  )

export type AddressPart = 'province' | 'city' | 'district' | 'address'

/** One row of a record form. */
export type Row<R extends object> = Typed<R> | Read<R>
export type FieldKind = Row<object>['kind']

/** Heads the rows that follow it. With `fold` a tap hides and shows them. */
export interface Title<R> {
  title: string
  fold?: 'open' | 'closed'
  visible?: Rule<R>
}

/** A record form: its rows in order, and titles between them. */
export type Rows<R extends object> = readonly (Row<R> | Title<R>)[]

export const holds = <R>(rule: Rule<R> | undefined, record: R, otherwise = false): boolean =>
  typeof rule === 'function' ? rule(record) : (rule ?? otherwise)

export const valueOf = <R extends object>(row: { name?: Field<R> }, record: R): unknown =>
  row.name && record[row.name]

/** Puts what was typed into the record itself: the list it was opened from shows it at once. */
export function setValue<R extends object>(row: { name?: Field<R> }, record: R, value: unknown): void {
  if (row.name) record[row.name] = value as R[Field<R>]
}

export interface Section<R extends object> {
  title?: Title<R>
  rows: Row<R>[]
}

/** The rows that the record shows, under their titles. A hidden title takes its rows with it. */
export function sections<R extends object>(rows: Rows<R>, record: R): Section<R>[] {
  const all: Section<R>[] = [{ rows: [] }]
  for (const row of rows) {
    if ('title' in row && !('kind' in row)) all.push({ title: row, rows: [] })
    else if (holds(row.visible, record, true)) all.at(-1)!.rows.push(row as Row<R>)
  }
  return all.filter(({ title, rows }) => (title ? holds(title.visible, record, true) : rows.length))
}

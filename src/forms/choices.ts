import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { lovPick, pickAddress } from '@/pickers/lovPick'
import { getlov } from '@/services/lov'
import { valueOf, type AddressPart, type Row } from './row'

type RowOf<K> = Extract<Row<Record<string, unknown>>, { kind: K }>
type Rec = Record<string, unknown>

interface Choice<K> {
  text(row: RowOf<K>, record: Rec): unknown
  /** What a tap does; nothing where it can't choose now. */
  pick?(row: RowOf<K>, record: Rec, stack: PageStack): (() => unknown) | undefined
}

const shown = (row: RowOf<'show' | 'pick'>, record: Rec): unknown => {
  if (row.as) return row.as(record)
  const value = valueOf(row, record)
  return row.lovType ? getlov(value, row.lovType) : value
}

const PARTS: readonly AddressPart[] = ['province', 'city', 'district', 'address']

/** The kinds of rows whose value is chosen or only shown, never typed. */
export const choices: { [K in 'lov' | 'area' | 'address' | 'pick' | 'show']: Choice<K> } = {
  lov: {
    text: (row, record) => getlov(valueOf(row, record), row.lovType),
    pick:
      ({ lovType, label, title = label, name, parent, pickRequired }, record, stack) =>
      () =>
        lovPick('lov', stack, () => root.lov[lovType] ?? [], title, record, name, parent && textOf(record[parent]), pickRequired),
  },
  area: {
    text: valueOf,
    pick({ level, label, title = label, name, parent }, record, stack) {
      const above = textOf(record[parent])
      return above ? () => lovPick('address', stack, () => root[level], title, record, name, above) : undefined
    },
  },
  address: {
    text({ fields }, record) {
      const [province, city, district] = PARTS.map((part) => record[fields?.[part] ?? part])
      return `${province ? `${province}/` : ''}${city ? `${city}/` : ''}${district ?? ''}`
    },
    pick:
      ({ fields }, record, stack) =>
      () =>
        pickAddress(stack, record, PARTS.map((part) => fields?.[part] ?? part)),
  },
  pick: { text: shown, pick: (row, record) => () => row.pick(record) },
  show: { text: shown },
}

const textOf = (value: unknown): string => String(value ?? '')

import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { pick, type Opens } from '@/pickers/protocol'
import type { RecordScreen } from '@/records/editor'
import { offersList } from '@/services/lov'
import type { CollectInfo } from './info'

type OneOfList = Opens<{ val: string; name: string } | null, 'selectPickVal' | 'selectPickArr' | 'pickTitle' | 'pickRequired'>

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/visit/select.competing.goods': OneOfList
    'html/visit/select.sos': OneOfList
    'html/dealerVisit/dealer.select.competing.goods': OneOfList
    'html/dealerVisit/dealer.select.sos': OneOfList
  }
}

interface Chosen {
  label: string
  /** Title of the page on which it is chosen. */
  title: string
  placeholder?: string
}

/** Goods that the server lists in groups, each with its series. */
interface Groups {
  list: 'cg' | 'sos'
  page: 'competing.goods' | 'sos'
  /** The field with the group, on which the series depends. */
  name: 'brand' | 'category'
  group: Chosen
  series: Chosen
  /** Said where a series is asked for too early. */
  early: string
}

/** The rows that choose a group and one of its series. */
export function groupRows(screen: RecordScreen<CollectInfo>, isDealers: boolean, groups: Groups): Row<CollectInfo>[] {
  const { list, name, early } = groups
  const page = isDealers ? (`html/dealerVisit/dealer.select.${groups.page}` as const) : (`html/visit/select.${groups.page}` as const)

  const row = (field: 'brand' | 'category' | 'series', { title, ...shown }: Chosen, choices: (record: CollectInfo) => string[]): Row<CollectInfo> => ({
    kind: 'pick',
    name: field,
    required: true,
    ...shown,
    async pick(record) {
      if (field === 'series' && isEmpty(record[name])) return showAlert(early)
      if (!(await offersList(list))) return
      const selectPickArr = choices(record).map((val) => ({ val, name: val }))
      const inputs = { selectPickArr, selectPickVal: record[field], pickTitle: title, pickRequired: true }
      const chosen = await pick(page, screen.formNavigator, inputs)
      if (chosen) record[field] = chosen.val
    },
  })
  return [
    row(name, groups.group, () => Object.keys(root[list])),
    row('series', groups.series, (record) => (root[list][record[name]!] ?? []).map(({ series }) => series)),
  ]
}

/** The series belongs to the group that it was chosen from. */
export const withoutSeries = (record: CollectInfo): void => void (record.series = '')

import { expect, test } from 'vitest'
import { format } from '@/app/helpers'
import { monthCells } from './monthCells'

test.each<[string, Date, 0 | 1, string, string]>([
  ['a Monday month without days before it', new Date(2016, 1, 9), 1, '2016-02-01', '2016-03-13'],
  ['a Sunday month after six of them', new Date(2020, 2, 31), 1, '2020-02-24', '2020-04-05'],
  ['across the turn of the year', new Date(2019, 0, 1), 1, '2018-12-31', '2019-02-10'],
  ['weeks from Sunday on', new Date(2024, 2, 31), 0, '2024-02-25', '2024-04-06'],
])('%s', (_case, month, firstDay, first, last) => {
  const cells = monthCells(month, firstDay).map((day) => format(day, 'yyyy-MM-dd'))
  expect([cells.length, cells[0], cells.at(-1)]).toEqual([42, first, last])
})

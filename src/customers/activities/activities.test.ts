import { expect, test } from 'vitest'
import { moduleFormController, type ModuleForm } from '@/records/module'
import { open, said } from '@/test.kit'
import type { Row } from '@/forms/row'
import { root } from '@/app/state'
import { activities, type Activity } from './activities'
import { byDay, timeOf } from '@/records/activity'

test('rows stand under their days, also those of later pages and those without a day', () => {
  const plan = (id: string, planStartDt?: string) => ({ id, ...(planStartDt && { planStartDt }) })
  const { rows, headings } = byDay([plan('1', '2024-03-05 09:00'), plan('2'), plan('3', '2024-03-04 10:00'), plan('4', '2024-03-05'), plan('5')])
  expect(rows.map((row) => [row.id, headings.get(row), timeOf(row)])).toEqual([
    ['1', '2024-03-05 星期二', '09:00'], ['4', undefined, ''], ['2', '无日期', ''], ['5', undefined, ''], ['3', '2024-03-04 星期一', '10:00'],
  ])
})

test('the contact comes with the customer, and goes with him', async () => {
  const form = open<ModuleForm<Activity>>((form) => moduleFormController(form, activities))
  const choose = (name: string) => {
    const row = (form.rows() as Row<Activity>[]).find((row) => row.name === name) as Extract<Row<Activity>, { kind: 'pick' }>
    return row.pick(form.record)
  }
  await choose('contactsName')
  expect(said()).toEqual(['请先选择客户.'])
  const { takeLaunch } = await import('@/pickers/protocol')
  for (const id of ['A1', 'A2']) {
    const chosen = choose('accntName')
    takeLaunch().answer({ id, acctName: id, contactId: `C-${id}`, contactName: '王芳' })
    await chosen
  }
  expect(form.record).toMatchObject({ accntId: 'A2', contactId: 'C-A2', contactsName: '王芳', createdBy: root.user.id })
})

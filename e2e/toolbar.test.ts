import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('a list is sorted, and narrowed to organisations, from its toolbar', async () => {
  const { page } = await world.device({ size: 'small' })
  const tap = (name: string) => page.getByRole('button', { name }).last().click()
  const query = () => page.waitForRequest(/opty\/queryByExamplePage/).then((request) => new URL(request.url()).searchParams)
  await signIn(page, world.url, 'LINHUI')
  await button(page, '商机').click()

  await tap('按创建时间排序')
  await shot(page, 'sort')
  const sorted = query()
  await tap('按名称排序')
  expect([(await sorted).get('sortType'), (await sorted).get('sortDirection')]).toEqual(['nameOrder', 'asc'])
  await page.getByRole('button', { name: '按名称排序' }).waitFor()
  await shot(page, 'sorted')

  await tap('筛选')
  await shot(page, 'filter')
  await tap('按组织筛选')
  const org = page.getByRole('checkbox').nth(1)
  await org.click()
  await shot(page, 'organisations')
  const filtered = query()
  await page.getByRole('button', { name: '确定' }).click()
  expect((await filtered).get('filterParms')).toMatch(/./)
  expect((await filtered).has('sortType')).toBe(false)
  await page.getByRole('button', { name: '筛选' }).waitFor()
})

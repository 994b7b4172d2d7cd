import { createApp, h, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { registerPages } from '@/app/pages'
import DetailTabs from './DetailTabs.vue'
import HeaderTabs from './HeaderTabs.vue'

function mount(render: () => unknown) {
  const place = document.body.appendChild(document.createElement('div'))
  createApp({ render }).mount(place)
  const tab = (i: number) => place.querySelectorAll<HTMLElement>('[role=tab]')[i]!
  return { place, tap: async (i: number) => (tab(i).click(), await nextTick()), tab }
}

test('a tab loads its data each time it is opened, and its page keeps what was typed', async () => {
  registerPages({
    'test/form': () => Promise.resolve({ default: { render: () => h('input') } as never }),
    'test/stock': () => Promise.resolve({ default: { render: () => h('p') } as never }),
  })
  const loads: string[] = []
  const tabs = [
    { name: '基本信息', iconValue: 'edit', url: 'test/form.html', initFunction: () => loads.push('first') },
    { name: '库存信息', iconValue: 'clock', url: 'test/stock.html', initFunction: () => loads.push('stock') },
  ]
  const { place, tap, tab } = mount(() => h(DetailTabs, { tabs }))
  expect(loads).toEqual(['first'])
  await expect.poll(() => place.querySelector('input')).toBeTruthy()
  place.querySelector('input')!.value = '城西店'

  await tap(1)
  await tap(1)
  expect(loads).toEqual(['first', 'stock'])
  expect(tab(1).getAttribute('aria-selected')).toBe('true')
  await tap(0)
  await tap(1)
  expect(loads).toEqual(['first', 'stock', 'first', 'stock'])
  expect(place.querySelector('input')!.value).toBe('城西店')
})

test('header tabs tell of every tap and not of their first view', async () => {
  const taps: number[] = []
  const { tap } = mount(() => h(HeaderTabs, { tabs: ['状态', '类型', '是否收藏'], onSelect: (tab: number) => taps.push(tab) }))
  expect(taps).toEqual([])
  await tap(2)
  await tap(2)
  expect(taps).toEqual([2, 2])
})

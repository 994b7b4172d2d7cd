import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { showAlert } from '@/app/alert'
import { isWrong, passes } from './checks'
import { sections, type Rows } from './row'

vi.mock('@/app/alert', () => ({ showAlert: vi.fn() }))

interface Outlet {
  name: string
  status: string
  stopReason: string
  visits: number
}

const rows: Rows<Outlet> = [
  { kind: 'text', name: 'name', label: '名称', required: true },
  { title: '状态' },
  { kind: 'text', name: 'status', label: '状态' },
  { title: '停用', visible: ({ status }) => status === '停用' },
  { kind: 'text', name: 'stopReason', label: '停用原因', required: true },
  { title: '拜访' },
  { kind: 'number', name: 'visits', label: '次数', required: ({ status }) => status === '合作' },
]
const full: Outlet = { name: '城西店', status: '', stopReason: '', visits: 0 }

test('a hidden title takes its rows with it', () => {
  const titles = (record: Outlet) => sections(rows, record).map(({ title, rows }) => [title?.title, rows.length])
  expect(titles(full)).toEqual([[undefined, 1], ['状态', 1], ['拜访', 1]])
  expect(titles({ ...full, status: '停用' })).toContainEqual(['停用', 1])
})

test('a refused save tells the first failed check and marks its row on this record alone', () => {
  const [outlet, other] = [reactive({ ...full }), reactive({ ...full })]
  const checks = [
    { field: 'name' as const, text: '请输入名称' },
    { field: 'visits' as const, wrong: ({ visits }: Outlet) => visits < 1, text: '次数必须大于0' },
    { field: 'status' as const, text: '请选择状态' },
  ]
  expect(passes(outlet, checks)).toBe(false)
  expect(showAlert).toHaveBeenCalledExactlyOnceWith('次数必须大于0')
  expect([isWrong(outlet, 'visits'), isWrong(outlet, 'status'), isWrong(other, 'visits')]).toEqual([true, false, false])
  Object.assign(outlet, { visits: 1, status: '合作' })
  expect(passes(outlet, checks)).toBe(true)
})

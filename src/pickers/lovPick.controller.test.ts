import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { createStack } from '@/app/stack'
import { layer, root, type PageData } from '@/app/state'
import type { Lov, Region } from '@/services/lov'
import { lovPick, type ValueQuestion } from './lovPick'
import { lovPickController, type ValuePick } from './lovPick.controller'
import { NONE } from './pick.controller'

const told = vi.hoisted(() => ({ showAlert: vi.fn() }))
vi.mock('@/app/alert', async (load) => ({ ...(await load<object>()), showAlert: told.showAlert }))

const TYPES: Lov[] = [
  { type: 'T', val: 'CS', name: '超市', parentName: 'A' },
  { type: 'T', val: 'BLD', name: '便利店', parentName: 'B' },
  { type: 'T', val: '', name: '无', parentName: 'A' },
]
const CITIES: Region[] = [{ t: 'City', n: '南京市', p: '江苏省' }, { t: 'City', n: '合肥市', p: '安徽省' }]

let account: { acctType: string; city: string }
beforeEach(() => {
  account = reactive({ acctType: 'CS', city: '' })
})

function open(
  ...[kind, rows, title, model, parent, required]: [
    kind: 'lov' | 'address', rows: (Lov | Region)[], title: string, model: keyof typeof account, parent?: string, required?: boolean,
  ]
) {
  const stack = createStack()
  void lovPick(kind, stack, () => rows, title, account, model, parent, required)
  const screen = Object.assign(layer<ValuePick & PageData<ValueQuestion>>(root), { pageData: stack.pages[0]!.data as ValueQuestion })
  lovPickController(screen, kind)
  return { screen, stack }
}

test('the choice is written into the record of the caller, and the page goes', () => {
  const { screen, stack } = open('lov', TYPES, '渠道', 'acctType')
  expect([screen.title, screen.marked]).toEqual(['渠道', 'CS'])
  screen.choose('BLD')
  expect(account.acctType).toBe('BLD')
  expect(stack.pages).toHaveLength(0)
})

test('"不选择" empties the field; an entry without a code is refused', () => {
  const { screen, stack } = open('lov', TYPES, '渠道', 'acctType')
  screen.choose('')
  expect(told.showAlert).toHaveBeenCalledWith('请选择您所需要的数据.')
  expect([account.acctType, stack.pages.length]).toEqual(['CS', 1])
  screen.choose(NONE)
  expect(account.acctType).toBe('')
})

test.each<[parent: string | undefined, names: string[]]>([['A', ['超市', '无']], ['', ['超市', '便利店', '无']], [undefined, ['超市', '便利店', '无']]])(
  'below the parent %j it offers %j',
  (parent, names) => {
    const { screen } = open('lov', TYPES, '渠道', 'acctType', parent, true)
    expect(screen.choices.map(({ name }) => name)).toEqual(names)
    expect(screen.offersNone).toBe(false)
  },
)

test('a place is stored by its name and can always be left open', () => {
  const { screen } = open('address', CITIES, '城市', 'city', '江苏省', true)
  expect(screen.offersNone).toBe(true)
  expect(screen.choices).toEqual([{ val: '南京市', name: '南京市' }])
  screen.choose('南京市')
  expect(account.city).toBe('南京市')
})

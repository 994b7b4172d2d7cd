/*
 * Runs the configured list's controller in an effect scope, with `fetch` replaced by a stub that
 * logs the addresses in `asked` and answers from `replies`. `open` fills `replies`, starts the
 * controller on a new layer of `root` and returns once the list has an end message, which comes
 * after a loaded page as well as after a failed build. The tests then compare the requests, the
 * alerts and the state of the screen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { layer, root } from '@/app/state'
import { getId } from '@/services/ids'
import { crmUrl } from './crmServer'
import { extListController, fillSlots, type ExtList, type ListItem } from './list.controller'

vi.mock('@/app/alert', () => ({ showAlert: vi.fn() }))
vi.mock('@/services/ids', () => ({ getId: vi.fn(() => 'NEW1') }))

let asked: URL[]
let replies: Record<string, string | object>
let scope: EffectScope

// The mocked `showAlert` outlives a single test, so its calls are cleared here; otherwise the
// alerts of one case would count in the next.
beforeEach(() => {
  Object.assign(ROOT, { CRMIP: 'http://crm.test', __URL__: 'http://api.test/action' })
  root.user = { corpid: 'QZ' } as typeof root.user
  root.currentMenu = { code: 'freezer', name: '冰柜巡检' } as typeof root.currentMenu
  asked = []
  vi.mocked(showAlert).mockClear()
  vi.spyOn(console, 'warn').mockReturnValue()
  scope = effectScope()
  vi.stubGlobal('fetch', async (address: string) => {
    const url = new URL(address)
    asked.push(url)
    // The first entry whose key ends the path wins, whatever the host.
    const reply = Object.entries(replies).find(([path]) => url.pathname.endsWith(path))?.[1]
    // An empty string is falsy and so gives status 500, just like a path that has no entry.
    return new Response(typeof reply === 'string' ? reply : JSON.stringify(reply ?? {}), { status: reply ? 200 : 500 })
  })
})
afterEach(() => {
  scope.stop()
  vi.unstubAllGlobals()
})

const TEMPLATE = { type: 'templateUrl', name: '/template/x.html', replace1: 'name' }
const PAGE = { type: 'pageInfo', url: '/qz/x/list' }
const ROWS = { success: true, result: [{ id: '1', name: '甲', pageSize: 20 }, { id: '2', name: '乙', pageSize: 20 }] }

async function open(items: ListItem[] | object, others: Record<string, string | object> = {}): Promise<ExtList> {
  // `others` comes last, so a case can replace a standard answer, as `'x.html': ''` does.
  replies = { getExtConfig: items, 'x.html': '<b>{{replace1}}</b>', 'extList.html': 'default {{replace2}}', '/qz/x/list': ROWS, ...others }
  const screen = layer<ExtList>(root)
  scope.run(() => extListController(screen))
  // The controller starts loading without handing out a promise, so the end message is polled.
  await vi.waitFor(() => expect(screen.extPageInfo.endMessage).not.toBe(''))
  return screen
}

test('slots are filled once, by a field or an expression', () => {
  // A string pattern replaces the first match, so the second `{{replace1}}` stays. `$&'` arrives
  // literally because the replacement is a function, and a value with a pipe gets no `item.` in
  // front. `replace3` has no value and is left for the template to show as nothing.
  expect(fillSlots('{{replace1}} {{replace1}} {{replace2}} {{replace3}}', { type: '', replace1: "$&'", replace2: 'item.a | cny' })).toBe(
    "{{item.$&'}} {{replace1}} {{item.a | cny}} {{replace3}}",
  )
})

test('the list is built as described, and follows saves and deletions', async () => {
  const screen = await open([
    { type: 'button', name: 'add' }, TEMPLATE, { ...PAGE, seq: 2 }, { type: 'pageInfo', url: '/old', seq: 1 },
    { type: 'newItemDefault', name: 'status', default: 'N' },
  ])
  // The address with `seq` 2 is asked although it is described before the one with `seq` 1: the
  // addresses are sorted and the last one is taken.
  expect(asked.map(({ host, pathname }) => host + pathname)).toEqual([
    'crm.test/action/portal/autoCfgItem/getExtConfig', 'crm.test/template/x.html', 'api.test/action/qz/x/list',
  ])
  expect(Object.fromEntries(asked[0]!.searchParams)).toEqual({ objCode: 'freezerList', corpId: 'QZ', confType: 'mobile' })
  expect(screen).toMatchObject({ showAddBtn: true, showSearchBtn: false })
  expect(JSON.stringify(screen.drawRow(screen.extPageInfo.list[0]!))).toContain('甲')

  screen.newItemPage(screen.extListNavigator)
  expect(screen.extItem).toEqual({ id: 'NEW1', dataOperationType: 'new', status: 'N' })
  expect(getId).toHaveBeenCalledOnce()

  emit('extDeleteRecord', { id: '1' })
  expect(screen.extPageInfo.list).toHaveLength(1)
  expect(screen.extPageInfo.endMessage).toContain('1 of 1')
  // Still the three requests of the start: a deletion changes the loaded page in place of asking
  // again.
  expect(asked).toHaveLength(3)
  emit('runsearch', { model: 'extList', searchText: '甲' })
  emit('extSaveRecord')
  // The first three requests are skipped. The search sends its text, and the reload after a save
  // goes out with an empty one.
  await vi.waitFor(() => expect(asked.map(({ searchParams }) => searchParams.get('searchText')).slice(3)).toEqual(['甲', '']))
})

test('without a field for the first slot the default template shows the id', async () => {
  // An empty `replace1` switches to the default template, which brings its own slots:
  // `{{replace2}}` becomes `{{item.id}}`, hence `default 2` for the second row.
  const screen = await open([{ ...TEMPLATE, replace1: '' }, PAGE])
  expect(JSON.stringify(screen.drawRow(screen.extPageInfo.list[1]!))).toContain('default 2')
})

// A description that is no array ends the build without an alert. The other cases fail at
// successive points: finding the template, fetching it, parsing it, or reading the list's address,
// which happens after the template has been parsed.
test.each<[string, object, Record<string, string | object>, string[]]>([
  ['a description that is none', { error: '未配置' }, {}, []],
  ['no template', [PAGE], {}, ['页面加载异常!请重试!']],
  ['a template that is not there', [TEMPLATE, PAGE], { 'x.html': '' }, ['请求异常:']],
  ['a template that can not be read', [TEMPLATE, PAGE], { 'x.html': '{{ item. }}' }, ['页面加载异常!请重试!']],
  ['a template on another server', [{ ...TEMPLATE, name: '@evil.test/x.html' }, PAGE], {}, ['页面加载异常!请重试!']],
  ['a list without an address', [TEMPLATE, { type: 'pageInfo' }], {}, ['页面加载异常!请重试!']],
])('%s: no rows are asked for', async (_case, items, others, texts) => {
  const screen = await open(items, others)
  expect(vi.mocked(showAlert).mock.calls.flat()).toEqual(texts)
  // Rows come from `api.test`, so a request log with `crm.test` alone proves that none were asked
  // for.
  expect(asked.every(({ host }) => host === 'crm.test')).toBe(true)
  expect(screen.extPageInfo.endMessage).toBe('无记录')
})

test.each(['@evil.test/x', '.evil.test/x', ':80@evil.test/x', ':8080/x'])('%s lies on another server', (path) => {
  expect(() => crmUrl(path)).toThrow()
})

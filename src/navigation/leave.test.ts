import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { dialogs } from '@/platform/dialogs'
import { getItem, setItem } from '@/platform/storage'
import { exit, leave, signOut } from './leave'

const done = vi.hoisted(() => [] as string[])
const note = vi.hoisted(() => (name: string) => async () => void done.push(name))
const unsent = vi.hoisted(() => vi.fn(async () => 0))
vi.mock('@/services/session', () => ({ logout: note('logout') }))
vi.mock('@/platform/credentials', () => ({ clearCredentials: note('forget') }))
vi.mock('@/platform/messenger', () => ({ closeWindow: note('close') }))
vi.mock('@/platform/database.folder', () => ({ hasDatabases: async () => true }))
vi.mock('@/offline/sqliteService', () => ({ countUnsentOrders: unsent, deleteDataBase: note('drop') }))

beforeEach(() => {
  done.length = 0
  dialogs.length = 0
  ROOT.CLIENT_TYPE = 'android'
  root.unify_login = false
  unsent.mockResolvedValue(0)
  setItem('isTouch', 'Y')
  vi.spyOn(location, 'replace').mockImplementation((page) => void done.push(String(page)))
})

test.each([
  ['exit', exit, 'android', ['drop', 'logout', 'forget', 'login.html']],
  ['exit', exit, 'weixin', ['logout', 'close', 'login.html']],
  ['a new password', signOut, 'android', ['logout', 'forget', 'login.html']],
  ['a new password', signOut, 'weixin', ['logout', 'forget', 'close', 'login.html']],
  ['the side menu', leave, 'android', ['logout', 'login.html']],
] as const)('%s, %o on %s', async (_name, way, client, steps) => {
  ROOT.CLIENT_TYPE = client
  await way()
  expect(done).toEqual(steps)
  expect(getItem('isTouch')).toBe(steps.includes('forget' as never) ? '' : 'Y')
})

test('who came from the unified login page goes back there', async () => {
  root.unify_login = true
  await exit()
  expect(done.at(-1)).toBe('../unify_login.html')
})

test.each([
  ['two orders', () => unsent.mockResolvedValue(2), '还有2张'],
  ['a store that cannot be read', () => unsent.mockRejectedValue(new Error('busy')), '无法确认'],
])('nothing is given up without a word: %s', async (_name, arrange, question) => {
  arrange()
  for (const way of [leave, () => exit(true)]) {
    const leaving = way()
    await vi.waitFor(() => expect(dialogs).toHaveLength(1))
    expect(dialogs[0]!.message).toContain(question)
    dialogs[0]!.close(0)
    await leaving
  }
  expect(done).toEqual([])
  expect(getItem('isTouch')).toBe('Y')
})

test.each(['Quor_Console_Log', 'Quor_User_json_string'] as const)('full storage keeps nobody signed in: room comes from %s', async (key) => {
  localStorage.clear()
  setItem(key, '{}')
  const store = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, name, value) {
    if (getItem(key)) throw new Error('full')
    store.mockRestore()
    this.setItem(name, value)
  })
  await leave()
  expect(getItem('Quor_signed_out')).toBe('Y')
})

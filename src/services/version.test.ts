import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { dialogs } from '@/platform/dialogs'
import { updateVersion } from './version'

const server = vi.hoisted(() => ({ get: vi.fn() }))
vi.mock('./http', () => ({ http: server }))
const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/app/alert', () => ({ showAlert }))

beforeEach(() => {
  vi.clearAllMocks()
  dialogs.length = 0
  Object.assign(ROOT, { __ONLINE__: true, CLIENT_TYPE: 'iphone', VERSION: '5', MINI_VERSION: '2', APP_ID: 'app', APP_ID2: '' })
})

test.each([
  ['equal, as numbers', { appLV: 5, appMV: 2 }, false, undefined, '当前版本已为最新版本!'],
  ['no version known', { appMV: 3 }, false, undefined, undefined],
  ['an older package', { appLV: '4', appMV: '3' }, true, '发现新版本', undefined],
  ['other screens', { appLV: '5', appMV: '1' }, false, '发现内容更新', undefined],
])('%s', async (_name, result, isUpdate, offered, said) => {
  server.get.mockResolvedValue({ success: true, result })
  expect(await updateVersion()).toBe(isUpdate)
  expect(showAlert).not.toHaveBeenCalled()
  expect(dialogs[0]?.title).toBe(offered)
  await updateVersion(true)
  expect(showAlert.mock.calls[0]?.[0]).toBe(said)
  expect(server.get).toHaveBeenCalledWith('/mobile/appInfo/query', { appId: 'app' })
})

test('a failed check is told to the user who asked for it', async () => {
  server.get.mockResolvedValue({ success: false, message: '维护中' })
  await updateVersion()
  expect(showAlert).not.toHaveBeenCalled()
  await updateVersion(true)
  expect(showAlert).toHaveBeenCalledWith('版本检测失败:维护中')
})

test('screens are installed only when they have been fetched', async () => {
  server.get.mockResolvedValue({ success: true, result: { appLV: '5', appMV: '3', updateTips: '一；二;三' } })
  const shell = { fetchContent: vi.fn().mockRejectedValueOnce({ code: 7 }).mockResolvedValue(undefined), installContent: vi.fn(async () => {}) }
  vi.stubGlobal('phone', shell)
  const update = async () => {
    await updateVersion()
    expect(dialogs[0]!.message).toBe('5.3\n一\n二;三')
    dialogs[0]!.close(1)
    await vi.waitFor(() => expect(showAlert).toHaveBeenCalled())
  }
  await update()
  expect(showAlert).toHaveBeenCalledWith('下载更新失败.{"code":7}')
  expect(shell.installContent).not.toHaveBeenCalled()
  showAlert.mockClear()
  await update()
  expect(showAlert).toHaveBeenCalledWith('安装更新完成...')
})

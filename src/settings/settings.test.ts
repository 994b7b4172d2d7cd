/*
 * Tests the settings controllers without a screen: passwords, positions, the workspace, sign-in
 * switches, the scanner and the theme colours. The server, the alerts and the module that guards
 * leaving are replaced by mocks, while storage, menus and shared state run as they are. A test
 * opens a controller on an empty reactive object, plays the user by setting fields and calling
 * methods, then looks at alerts, requests, storage and root. The state that tests share is set up
 * again before each of them.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { login, ROOT } from '@/app/config'
import { root } from '@/app/state'
import { LoadDefaultSetting } from '@/navigation/menus'
import { dialogs } from '@/platform/dialogs'
import { getItem, setItem } from '@/platform/storage'
import type { MenuItem, User } from '@/services/auth'
import { HttpFailure, UnsentFailure } from '@/services/http'
import { loginWayController, type LoginWay } from './loginWay.controller'
import { modifyPassword } from './password.controller'
import { positionController, type PositionSwitch } from './position.controller'
import { groups, THEMES } from './system.controller'
import { workspaceController, type Workspace } from './workspace.controller'

/**
 * vi.mock is moved above the imports, so what its factories use has to be made by vi.hoisted,
 * which is moved there too.
 */
const server = vi.hoisted(() => ({
  get: vi.fn(async (): Promise<unknown> => ({ success: true, result: [] })),
  post: vi.fn<(path: string, body: unknown) => Promise<unknown>>(),
}))
// Only http is replaced. The failure classes stay the real ones, so that instanceof in the
// controllers still recognises what the tests reject with.
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))
const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/app/alert', async (load) => ({ ...(await load<object>()), showAlert }))
const signOut = vi.hoisted(() => vi.fn())
// Replaced as a whole: both questions are answered with yes, so no test of passwords waits for a
// dialog.
vi.mock('@/navigation/leave', () => ({ signOut, mayLeaveOrders: async () => true, mayDropOrders: async () => true }))

const item = (name: string, rest: Partial<MenuItem> = {}): MenuItem => ({
  name, code: name, path: '', type: 'menu', display: 'Y', menuSource: 'QZ_APP', orderNum: 1, ...rest,
})
const user = { id: 'EMP-01', login: 'ZHANGWEI', postn_id: 'POS-1', list: [] } as unknown as User

/**
 * The scope gives watchers and clean-ups an owner outside a component. A promise from the
 * controller is not handed back, so a caller can't await it.
 */
function open<S extends object>(controller: (screen: S) => unknown): S {
  const screen = reactive({}) as S
  effectScope(true).run(() => controller(screen))
  return screen
}

beforeEach(() => {
  vi.clearAllMocks()
  dialogs.length = 0
  Object.assign(ROOT, { CLIENT_TYPE: 'iphone', APP_ID: 'app' })
  root.user = user
  // clearAllMocks forgets calls but not the replies that a test has set for good, so the plain
  // success is put back here.
  server.post.mockResolvedValue({ success: true })
})

describe('password', () => {
  // Each row fails a later check than those before it, or the same one in another way. The first
  // uses full-width spaces, which count as empty; the last password has 17 characters, one too
  // many.
  test.each([
    ['old', '　', '　', '密码不能为空!'],
    ['old', 'milk2025', 'milk2026', '两次密码不一致!'],
    ['old', 'abcdefgh', 'abcdefgh', '密码长度8-16位，必须包括数字和字母！'],
    ['old', '12345678', '12345678', '密码长度8-16位，必须包括数字和字母！'],
    ['old', 'abcdefgh123456789', 'abcdefgh123456789', '密码长度8-16位，必须包括数字和字母！'],
  ])('%s, %s, %s is not sent', async (oldPassword, newPassword, checkPassword, text) => {
    await modifyPassword({ oldPassword, newPassword, checkPassword })
    expect(showAlert).toHaveBeenCalledWith(text)
    expect(server.post).not.toHaveBeenCalled()
  })

  test('who has a new one signs in again; a refusal or no answer leaves him where he is', async () => {
    vi.useFakeTimers()
    const form = { oldPassword: 'x', newPassword: '牛奶milk25', checkPassword: '牛奶milk25' }
    server.post.mockResolvedValueOnce({ success: false, message: '原密码不正确' })
    await modifyPassword(form)
    expect(showAlert).toHaveBeenLastCalledWith('原密码不正确')
    // The failure carries no words of its own, so the stock text is expected.
    server.post.mockRejectedValueOnce(new HttpFailure({ method: 'POST', url: '' }))
    await modifyPassword(form)
    expect(showAlert).toHaveBeenLastCalledWith('内容为空,出现网络异常，请检查网络或者重新登录！')
    // Runs whatever timer the two failed attempts might have left; a sign-out waiting there would
    // show now.
    vi.runAllTimers()
    expect(signOut).not.toHaveBeenCalled()
    await modifyPassword(form)
    expect(showAlert).toHaveBeenLastCalledWith('修改成功!')
    vi.runAllTimers()
    expect(signOut).toHaveBeenCalledOnce()
    vi.useRealTimers()
  })
})

describe('position', () => {
  const back = vi.fn()
  const openPositions = () => open<PositionSwitch>((screen) => positionController(screen, back))

  test('the present one is not asked for again', async () => {
    // No row was tapped, so the marked one is still the user's own position.
    await openPositions().changePostn()
    expect(showAlert).toHaveBeenCalledWith('即为当前职位,无需切换')
    expect(server.post).not.toHaveBeenCalled()
  })

  test('with another come its rights and menus, also after the session is renewed', async () => {
    const changed = { ...user, postn_id: 'POS-2', systemrole: 'Boss', baiduMapScope: 500, list: [item('审批')] }
    server.post.mockResolvedValue({ success: true, result: changed })
    const screen = openPositions()
    screen.selectBtn({ postnId: 'POS-2' })
    await screen.changePostn()
    expect(server.post).toHaveBeenCalledWith('/mobile/postn/changeLoginPostn', { postnId: 'POS-2', appId: 'app', userName: 'ZHANGWEI' }, expect.anything())
    expect(root).toMatchObject({ ROLE_LEVEL: 'all', baiduMapScope: 500, user: { postn_id: 'POS-2' } })
    expect(root.WORKSPACE_MENU_ITEMS.map(({ name }) => name)).toEqual(['审批'])
    expect(login.Quor_User_postnId).toBe('POS-2')
    expect(getItem('Quor_User_postnId')).toBe('POS-2')
    // The whole record is stored, not just the position, since it also brings the role and the
    // menu.
    expect(JSON.parse(getItem('Quor_User_json_string'))).toEqual(changed)
    expect(back).toHaveBeenCalledOnce()
  })

  test.each([
    ['without an answer may have changed whom the server takes the phone for', HttpFailure, 'Y'],
    ['that never left the phone has changed nothing', UnsentFailure, ''],
  ])('a change %s', async (_, Failure, doubt) => {
    server.post.mockRejectedValue(new Failure({ method: 'POST', url: '' }))
    const screen = openPositions()
    screen.selectBtn({ postnId: 'POS-2' })
    await screen.changePostn()
    // Comparing all the calls also shows that no success was announced. The alert is the same for
    // both failures; only the stored doubt differs.
    expect([getItem('Quor_session_in_doubt'), showAlert.mock.calls]).toEqual([doubt, [['系统错误！']]])
  })
})

test('the workspace hides items, and shows none that the server hides', () => {
  // One name occurs under two types and one item is hidden by the server. Only entries of type
  // 'menu' are expected among the menu items below.
  const list = [item('网点'), item('网点', { type: 'menu2' }), item('订单'), item('内部', { display: 'N' }), item('新建订单', { type: 'fun' })]
  root.user = { ...user, list }
  LoadDefaultSetting()
  const screen = open<Workspace>(workspaceController)
  expect(screen.items.map(({ name }) => name)).not.toContain('内部')
  // The filter keeps the server's order, so this is 网点 of type 'menu'.
  screen.items[0]!.display = 'N'
  screen.save()
  expect(root.WORKSPACE_MENU_ITEMS.map(({ name }) => name)).toEqual(['订单'])
  // As at the next start.
  LoadDefaultSetting()
  expect(root.WORKSPACE_MENU_ITEMS.map(({ name }) => name)).toEqual(['订单'])

  const again = open<Workspace>(workspaceController)
  expect(again.items[0]!.display).toBe('N')
  again.restore()
  // restore changes only the screen's copy. The shared menu still has one item until save writes
  // the copy and loads it.
  expect(root.WORKSPACE_MENU_ITEMS).toHaveLength(1)
  again.save()
  expect(root.WORKSPACE_MENU_ITEMS.map(({ name }) => name)).toEqual(['网点', '订单'])
})

describe('login way', () => {
  const prompt = { isAvailable: (yes: () => void) => yes(), verify: vi.fn() }
  const openWays = async (client: typeof ROOT.CLIENT_TYPE) => {
    ROOT.CLIENT_TYPE = client
    vi.stubGlobal('fingerprint', prompt)
    const screen = open<LoginWay>(loginWayController)
    // Lets the controller get past its wait for the fingerprint check before the test looks at
    // supportTouch.
    await Promise.resolve()
    return screen
  }

  test('the fingerprint is offered where the sign-in can use it', async () => {
    expect((await openWays('iphone')).supportTouch).toBe(true)
    expect((await openWays('android')).supportTouch).toBe(false)
  })

  test.each([
    ['a finger', (_text: string, done: () => void) => done(), 'Y', '指纹登录已开启.'],
    ['a password', (_text: string, _done: () => void, failed: (error: object) => void) => failed({ code: 'userFallback' }), 'N', '开启指纹识别不支持密码输入.'],
  ])('switched on with %s', async (_name, verify, state, text) => {
    prompt.verify.mockImplementation(verify)
    const screen = await openWays('iphone')
    // Plays the switch, which changes the flag before its handler runs.
    screen.lWay.isTouch = 'Y'
    await screen.touch()
    expect(screen.lWay.isTouch).toBe(state)
    // After a failure the key is still unset and reads as '', for 'N' is stored only when
    // switching off.
    expect(getItem('isTouch')).toBe(state === 'Y' ? 'Y' : '')
    expect(showAlert).toHaveBeenCalledWith(text)
  })

  test('switching off is asked for', async () => {
    setItem('isTouch', 'Y')
    const screen = await openWays('iphone')
    // Button 0 cancels and 1 confirms. Cancelling comes first because it leaves 'Y' in storage for
    // the second round.
    for (const [button, state] of [[0, 'Y'], [1, 'N']] as const) {
      screen.lWay.isTouch = 'N'
      // Not awaited yet: the promise settles only after the dialog below is answered.
      const done = screen.touch()
      dialogs[0]!.close(button)
      await done
      expect([screen.lWay.isTouch, getItem('isTouch')]).toEqual([state, state])
    }
  })
})

describe('scan', () => {
  const scan = () => groups.flatMap(({ entries }) => entries).find(({ text }) => text === '扫一扫')!.run!()
  const opened = vi.fn()

  // The second value is the expected alert, or undefined where the text is opened as an address. A
  // javascript: text must be shown, not opened.
  test.each([
    ['https://shop.example/1', undefined],
    ['javascript://%0aalert(1)', '扫描结果为：javascript://%0aalert(1)'],
    ['6901234567892', '扫描结果为：6901234567892'],
  ])('%s', async (text, said) => {
    vi.stubGlobal('phone', { scanCode: async () => text })
    vi.stubGlobal('open', opened)
    await scan()
    expect(opened).toHaveBeenCalledTimes(said ? 0 : 1)
    expect(showAlert.mock.calls[0]?.[0]).toBe(said)
  })

  test('without a scanner it is a matter for the app', async () => {
    // A phone object without scanCode stands for a browser outside the app.
    vi.stubGlobal('phone', {})
    await scan()
    expect(showAlert).toHaveBeenCalledWith('只有app支持此功能，请下载app使用！')
  })
})

// Works out the contrast ratio of WCAG between white and the shade; 4.5 is its minimum for normal
// text.
test.each(THEMES)('%s: white text on the shade can be read', (_name, _colour, shade) => {
  // Positions 1, 3 and 5 skip the '#' and take two hex digits each: in '#cf0000' red is 207 / 255,
  // about 0.81. So a shade must be written with six digits.
  const [red, green, blue] = [1, 3, 5].map((at) => {
    const part = parseInt(shade.slice(at, at + 2), 16) / 255
    return part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  }) as [number, number, number]
  // White has luminance 1, hence 1.05 above the line. Black gives 1.05 / 0.05 = 21, and '#cf0000'
  // about 5.7.
  expect(1.05 / (0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05)).toBeGreaterThanOrEqual(4.5)
})

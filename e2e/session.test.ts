/*
 * Covers how a session begins, ends and changes hands: signing in online and offline, ending on
 * the server, choosing another server, a broken user record, two tabs and signing out. The tests
 * steer the shared world by world.switch, which makes sessions expire or cuts requests, and then
 * look at the page and at localStorage. Since these switches act on the world and not on a single
 * page, a reset comes before each test.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { PEOPLE } from '../server/seed/people.ts'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()
beforeEach(() => world.switch('reset'))

/**
 * Gives no yes or no: it resolves once the heading is there and fails by timeout otherwise.
 */
const isHome = (page: Page) => page.getByRole('heading', { name: '工作台' }).waitFor()
/**
 * The key is handed over as an argument because the function runs in the browser, where variables
 * of the test do not exist. A missing key gives null.
 */
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key)
// One test for each person who has an about text. The text just fills the second %s of the title;
// the test itself needs the login.
test.each(PEOPLE.filter(({ about }) => about).map(({ login, about }) => [login, about]))('%s signs in: %s', async (login) => {
  const { page, context } = await world.device({ size: 'small' })
  const errors: Error[] = []
  // Registered before the sign-in, so that errors thrown while the first page starts are caught as
  // well.
  page.on('pageerror', (error) => errors.push(error))
  await signIn(page, world.url, login)
  await page.locator('.grid button').first().waitFor()
  expect(errors).toEqual([])
  await shot(page, login)
  await context.close()
})

// Both codes must be taken as the end of a session. It is ended twice, before the list and before
// the record, and each time the app has to get back in without the user noticing.
test.each([220, 204])('a session that ends (%d) on the way to a record goes unnoticed', async (status) => {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  await world.switch('expire', { status })
  await button(page, '网点').click()
  const row = page.getByRole('button', { name: /南京市/ }).first()
  await row.waitFor()
  const name = await row.locator('strong').textContent()
  await world.switch('expire', { status })
  await row.click()
  await page.getByText(name!).last().waitFor()
  // Still on the app's own page, so the user has not been sent to the login.
  expect(page.url()).toContain('index.html')
  await context.close()
})

test('without a remembered password the end of the session leads to the login page', async () => {
  const { page, context } = await world.device()
  await page.goto(`${world.url}/login.html`)
  await page.getByLabel('记住密码').uncheck()
  // Typed in small letters with a space; the login page later offers it as ZHANGWEI.
  await page.getByPlaceholder('请输入用户名').fill('zhang wei')
  await page.getByPlaceholder('请输入密码').fill('demo123')
  await button(page, '登录').click()
  await isHome(page)
  // A request still under way would end the session by itself and cut the reload short.
  await page.waitForLoadState('networkidle')
  await world.switch('expire')
  // Returns as soon as the navigation is committed. The page soon moves on to the login, so
  // waiting for its load event could fail.
  await page.reload({ waitUntil: 'commit' })
  await button(page, '登录').waitFor()
  expect(await page.getByPlaceholder('请输入用户名').inputValue()).toBe('ZHANGWEI')
  expect(await page.getByPlaceholder('请输入密码').inputValue()).toBe('')
  await context.close()
})

test('wrong password, then the offline line on the remembered one, then somebody else', async () => {
  const { page, context } = await world.device({ agent: 'web' })
  await signIn(page, world.url, 'ZHANGWEI')
  // Planted as a leftover of the first user. It has to be gone after somebody else signs in, while
  // the server address read in the next line has to stay.
  await page.evaluate(() => localStorage.setItem('Quor_SearchHistory_json_string', '[]'))
  const server = await stored(page, 'APP_IP')

  await page.goto(`${world.url}/login.html`)
  const password = page.getByPlaceholder('请输入密码')
  // The remembered password may be filled in a moment after the page has loaded, hence the poll.
  await expect.poll(() => password.inputValue()).toBe('demo123')
  expect(await button(page, '显示').count()).toBe(0)
  // Looks through all of localStorage at once: the password must not stand there as it was typed.
  expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain('demo123')

  await password.fill('wrong')
  await button(page, '登录').click()
  await page.getByText('您输入的密码不正确，请确认！').waitFor()
  await shot(page, 'wrong')
  await button(page, '确定').click()

  // The wrong password is still in the field, so the offline line has to refuse it too, with a
  // message of its own.
  await button(page, '离线').click()
  await button(page, '登录').click()
  await page.getByText('密码不正确！请确认').waitFor()
  await button(page, '确定').click()
  await password.fill('demo123')
  // From here the login request is cut off, so the home page has to be reached without the
  // server's answer to it.
  await world.switch('fault', { path: '/mobile/user/login', cut: true })
  await button(page, '登录').click()
  await isHome(page)
  expect(await stored(page, 'Quor_user_offline')).toBe('N')

  // Takes the fault away again, as LIMING has not signed in on this device and needs the server.
  await world.switch('clear')
  await signIn(page, world.url, 'LIMING')
  expect(await stored(page, 'Quor_SearchHistory_json_string')).toBeNull()
  expect(await stored(page, 'APP_IP')).toBe(server)
  await page.goto(`${world.url}/login.html`)
  await button(page, '离线').click()
  // LIMING was the last to sign in here, so the offline line turns ZHANGWEI away even with the
  // right password.
  await page.getByPlaceholder('请输入用户名').fill('ZHANGWEI')
  await password.fill('demo123')
  await button(page, '登录').click()
  await page.getByText('用户名不符合上次登录用户，无法登录！').waitFor()
  await context.close()
})

test('a server typed in is used from then on, a useless one is refused', async () => {
  const { page, context } = await world.device({ agent: 'web' })
  await page.goto(`${world.url}/login.html`)
  await button(page, '服务器：演示服务器').click()
  const address = page.getByLabel('服务器地址')
  await address.fill('server')
  await button(page, '确定').click()
  await page.getByText('请输入以http://或https://开头的服务器地址！').waitFor()
  // Looked for inside the alert, because the form behind it has a button of the same name.
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  // The same server under another host name: for the app it is a different address, yet it
  // answers.
  const other = world.url.replace('localhost', '127.0.0.1')
  await address.fill(other)
  await shot(page, 'servers')
  await button(page, '确定').click()
  await button(page, '服务器：临时服务器').click()
  expect(await address.inputValue()).toBe(other)
  await page.getByRole('button', { name: /演示服务器/ }).last().click()
  await button(page, '确定').click()
  await button(page, '服务器：演示服务器').waitFor()
  await context.close()
})

test('a broken user record leads back to the login page', async () => {
  const { page, context } = await world.device()
  // Runs before the page's own scripts at each load and plants JSON that breaks off after its
  // first character. The condition leaves a record alone that is already there.
  await page.addInitScript(() => {
    if (!localStorage.getItem('Quor_User_json_string')) localStorage.setItem('Quor_User_json_string', '{')
  })
  // Set up before the page is opened, since an open dialog blocks the page until it is accepted
  // and goto would wait in vain.
  const said = page.waitForEvent('dialog').then((dialog) => dialog.accept().then(() => dialog.message()))
  await page.goto(`${world.url}/index.html`)
  expect(await said).toBe('ROLE_LEVEL is error')
  await button(page, '登录').waitFor()
  await context.close()
})

test('another tab that changes the user stops this one before it does anything in his name', async () => {
  const { page, context } = await world.device({ agent: 'web' })
  await signIn(page, world.url, 'ZHANGWEI')
  // A page of the same context shares localStorage with the first one, as two tabs of a browser
  // do.
  const other = await context.newPage()
  await signIn(other, world.url, 'WANGFANG')
  await page.getByText('登录用户已在其他页面切换').waitFor()
  await button(page, '确定').click()
  await button(page, '菜单').click()
  await page.getByText('王芳').first().waitFor()
  await context.close()
})

test('whoever has signed out is not led back in by the way back', async () => {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '菜单').click()
  await button(page, '退出登陆').click()
  await page.getByPlaceholder('请输入用户名').waitFor()
  // Going back may fail or be cut short by a redirect. That is left open here, as the next line
  // decides whether the login page is what remains.
  await page.goBack().catch(() => {})
  await page.getByPlaceholder('请输入用户名').waitFor()
  await context.close()
})

test('in the messenger nothing of the account is left, whether the window can be closed or not', async () => {
  const { page, context } = await world.device({ agent: 'weixin' })
  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '菜单').click()
  await page.getByRole('navigation').getByRole('button', { name: '设置' }).click()
  await button(page, '退出并清除登录信息').click()
  await page.getByPlaceholder('请输入用户名').waitFor()
  await page.goBack().catch(() => {})
  await page.getByPlaceholder('请输入用户名').waitFor()

  // Without any user, and with a bridge that comes after the page.
  await page.evaluate(() => localStorage.clear())
  await context.addInitScript(() => {
    // The script is run for every page the context loads, so the login page has to be left out.
    if (!location.pathname.endsWith('index.html')) return
    // Kept in sessionStorage, which outlasts the move to the login page where the test reads it.
    const asked = (name: string) => sessionStorage.setItem('asked', name)
    setTimeout(() => {
      Object.assign(globalThis, { WeixinJSBridge: { call: asked } })
      document.dispatchEvent(new Event('WeixinJSBridgeReady'))
    }, 700)
  })
  await page.goto(`${world.url}/index.html`)
  await page.getByPlaceholder('请输入用户名').waitFor()
  // The app did ask for the window to be closed. This bridge merely notes the call, so the login
  // page has to appear as the fallback.
  expect(await page.evaluate(() => sessionStorage.getItem('asked'))).toBe('closeWindow')
  await context.close()
})

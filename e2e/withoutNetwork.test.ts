import { expect, test } from 'vitest'
import { signIn, useWorld } from './world.ts'

const world = useWorld()

test('without any network the app opens, signs in offline and shows a page that was never opened', async () => {
  const { page, context } = await world.device({ keepsFiles: true })
  await signIn(page, world.url, 'ZHANGWEI')
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready
  })

  await context.setOffline(true)
  await page.goto(`${world.url}/login.html`)
  await page.getByRole('button', { name: '离线', exact: true }).click()
  await page.getByPlaceholder('请输入密码').fill('demo123')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  // The app's own banner stands in for the server's.
  await expect.poll(() => page.locator('.banner img').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  await page.getByRole('button', { name: '菜单' }).click()
  await page.getByRole('navigation').getByRole('button', { name: '设置' }).click()
  await page.getByRole('heading', { name: '设置' }).waitFor()
  await page.getByRole('button', { name: '分类更新数据' }).click()
  await page.getByRole('button', { name: '网点 未下载' }).click()
  // The store opens: its engine is on the phone too.
  await page.getByText('无记录').waitFor()
  await context.close()
})

test('the app opens while a gateway answers for a server that is down', async () => {
  const { page, context } = await world.device({ keepsFiles: true })
  await signIn(page, world.url, 'ZHANGWEI')
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready
  })
  await world.switch('fault', { path: '', status: 502, text: '<html>502 Bad Gateway</html>' })
  await page.reload()
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  await world.switch('clear')
  await context.close()
})

test('a network that shows its own page for everything spoils nothing that is kept', async () => {
  const { page, context } = await world.device({ keepsFiles: true })
  await signIn(page, world.url, 'ZHANGWEI')
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready
  })
  await world.switch('fault', { path: '/config/config.json', text: '<html>请先登录无线网络</html>' })
  await page.reload()
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  await world.switch('clear')
  await context.setOffline(true)
  const read = page.evaluate(async () => ((await (await fetch('./config/config.json')).json()) as { APP_ID: string }).APP_ID)
  expect(await read).not.toBe('')
  await context.close()
})

test('a page that could not be loaded comes once there is a network again', async () => {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  const open = () => page.locator('.grid').getByRole('button', { name: '通讯录' }).click()
  await context.setOffline(true)
  await open()
  const retry = page.getByRole('button', { name: '重试' })
  // In vain as long as the server can't be reached. Only the app's question whether it can is waited for: others fail too.
  await Promise.all([page.waitForEvent('requestfailed', (request) => request.method() === 'HEAD'), retry.click()])
  await context.setOffline(false)
  await retry.click()
  // Older browsers never fetch again what has failed, and the app offers to open anew.
  const question = page.getByRole('button', { name: '继续操作' })
  const shown = page.getByRole('button', { name: '关系图' })
  await question.or(shown).waitFor()
  if (await question.isVisible()) {
    await question.click()
    await page.getByRole('heading', { name: '工作台' }).waitFor()
    await open()
  }
  await shown.waitFor()
  await context.close()
})

test('a page that fails while the server answers comes once the app is opened anew', async () => {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  const open = () => page.locator('.grid').getByRole('button', { name: '通讯录' }).click()
  await context.route('**/assets/**', (route) => route.abort())
  await open()
  await page.getByRole('button', { name: '重试' }).click()
  const question = page.getByRole('button', { name: '继续操作' })
  await question.waitFor()
  await context.unroute('**/assets/**')
  await question.click()
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  await open()
  await page.getByRole('button', { name: '关系图' }).waitFor()
  await context.close()
})

test('waiting photos go out though nothing beyond the start of the app could be loaded', async () => {
  const { page, context } = await world.device()
  await signIn(page, world.url, 'ZHANGWEI')
  await page.evaluate(async () => {
    const store = 'unsentPhotos'
    const opened = indexedDB.open(store, 1)
    opened.onupgradeneeded = () => opened.result.createObjectStore(store)
    await new Promise((resolve) => (opened.onsuccess = resolve))
    const writing = opened.result.transaction(store, 'readwrite')
    const photo = { id: 'WAITING', module: 'SOS', parentid: 'SHELF-1', key: '', jpeg: new Blob(['photo'], { type: 'image/jpeg' }), size: { width: 1, height: 1 } }
    writing.objectStore(store).put({ photo, mayBeThere: false }, ['ZHANGWEI', photo.id])
    await new Promise((resolve) => (writing.oncomplete = resolve))
  })
  await context.route(/assets\/(?!index|start|phone|rolldown).*js/, (route) => route.abort())
  const sent = page.waitForRequest((request) => request.url().includes('/image/upsert') && Boolean(request.postData()?.includes('WAITING')), { timeout: 60_000 })
  await page.reload()
  await sent
  await context.close()
})

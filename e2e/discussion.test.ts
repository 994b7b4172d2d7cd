/*
 * Tests a discussion among colleagues. In the first test one of them writes, loses the network,
 * sends again and adds pictures and a voice; a second one, on his own device, must find the lost
 * reply once and the rest complete. The second test answers the page with made-up replies, 60 at a
 * time, to check that older ones don't shift the text being read and that a new one comes into
 * view.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, nextSecond, shot, signIn, useWorld } from './world.ts'

const world = useWorld()
const TITLE = /下周城区拜访路线调整/

async function openDiscussion(page: Page) {
  await page.getByRole('button', { name: TITLE }).click()
  await page.getByPlaceholder('请输入内容...').waitFor()
}

async function enter(login: string) {
  const { page, context } = await world.device({ size: 'small' })
  // Granted before signing in, so that no question from the browser gets in the way of the
  // recording.
  await context.grantPermissions(['microphone'])
  await signIn(page, world.url, login)
  await button(page, '讨论').click()
  await openDiscussion(page)
  return { page, context }
}

/**
 * Returns when the text stands in the chat, not when the server has it, so it works without a
 * network too. Where delivery matters, `sent` has to follow.
 */
async function write(page: Page, text: string) {
  await page.getByPlaceholder('请输入内容...').fill(text)
  await nextSecond(page)
  await button(page, '发送').click()
  await page.getByText(text, { exact: true }).waitFor()
}

/**
 * A status that isn't there counts as hidden as well, so this returns at once when the reply is
 * already through.
 */
const sent = (page: Page) => page.getByRole('status', { name: '发送中' }).waitFor({ state: 'hidden' })

test('two colleagues discuss with texts, pictures and a voice, and a reply that was lost arrives once', async () => {
  const { page: wei, context } = await enter('ZHANGWEI')
  await write(wei, '周三几点在江北集合？')
  await sent(wei)

  await context.setOffline(true)
  await write(wei, '我带冰柜贴过去')
  // A locator searches anew at each use, so this one still works after the page has been loaded
  // again below.
  const again = button(wei, '重新发送')
  await again.waitFor()
  await shot(wei, 'discussion-lost')
  await context.setOffline(false)
  // It waits for him, also where the app has been closed meanwhile.
  await wei.goto(world.url)
  await button(wei, '讨论').click()
  await openDiscussion(wei)
  await again.click()
  await again.waitFor({ state: 'hidden' })
  await sent(wei)

  await button(wei, '发送图片').click()
  const chooser = wei.waitForEvent('filechooser')
  await button(wei, '相册').click()
  const photo = await wei.request.get(`${world.url}/action/assets/shopfront.jpg`)
  const buffer = await photo.body()
  // One photo is handed over under two names, hence the 2 pictures awaited next.
  await (await chooser).setFiles(['1.jpg', '2.jpg'].map((name) => ({ name, mimeType: 'image/jpeg', buffer })))
  await expect.poll(() => button(wei, '查看图片').count()).toBe(2)
  await sent(wei)

  await button(wei, '语音输入').click()
  await button(wei, '语音发送').hover()
  await wei.mouse.down()
  // The button is held down, not tapped, and these 1.3 seconds are what gets recorded.
  await wei.waitForTimeout(1300)
  await wei.mouse.up()
  await button(wei, '播放语音').waitFor()
  await sent(wei)
  await shot(wei, 'discussion-voice')

  const { page: ming } = await enter('LIMING')
  await ming.getByText('我带冰柜贴过去', { exact: true }).waitFor()
  // The text was awaited first, as count() doesn't wait. A 2 would mean that the lost attempt and
  // its repeat were both kept.
  expect(await ming.getByText('我带冰柜贴过去', { exact: true }).count()).toBe(1)
  // naturalWidth is 0 while a picture isn't loaded or can't be read, so this counts the pictures
  // that really arrived.
  await expect.poll(() => ming.locator('.chat img').evaluateAll((images) => images.filter((image) => (image as HTMLImageElement).naturalWidth).length)).toBe(2)
  await button(ming, '播放语音').click()
  await ming.locator('.playing').waitFor()
  await shot(ming, 'discussion-heard')
  await ming.locator('.playing').waitFor({ state: 'hidden' })
})

test('the reader of a long discussion keeps his place while older replies come, and sees what he writes', async () => {
  const { page, context } = await world.device()
  await page.route('**/queryForumReplayList*', (route) => {
    // With a currentCount of 60 the answer holds R60 to R119, a higher number standing for an
    // older reply. The supply never ends, so the test can load as often as it likes.
    const from = Number(new URL(route.request().url()).searchParams.get('currentCount'))
    // Some are longer than others.
    const reply = (at: number) => ({ id: `R${at}`, reply: `第${at}条`.repeat(1 + (at % 7) * 9), replyType: 'text', userName: '孙丽', pageSize: 60 })
    // The lengths differ by number: reply 59 repeats its text 1 + (59 % 7) * 9 = 28 times, reply
    // 119 has it once, as 119 is a multiple of 7.
    return route.fulfill({ json: { success: true, result: Array.from({ length: 60 }, (_, i) => reply(from + i)) } })
  })
  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '讨论').click()
  await openDiscussion(page)
  // These are the oldest replies loaded before each round; the next 60 end with 119, 179 and 239.
  for (const oldest of [59, 119, 179]) {
    const row = page.getByText(`第${oldest}条`).first()
    await row.scrollIntoViewIfNeeded()
    await page.locator('.chat').evaluate((list) => (list.scrollTop = 0))
    // Measured against the window, after scrolling to the top. With 60 replies added above, the
    // row keeps this place if the list is scrolled on by their height.
    const before = await row.boundingBox()
    await page.locator('.hook').click()
    // It is enough that the reply is in the page; it belongs above the part being read.
    await page.getByText(`第${oldest + 60}条`).first().waitFor({ state: 'attached' })
    await expect.poll(() => row.boundingBox()).toEqual(before)
  }
  await write(page, '明天见')
  await expect.poll(() => page.getByText('明天见', { exact: true }).evaluate((text) => {
    const { bottom } = text.getBoundingClientRect()
    // The lower edge has to lie below the top of the window and no lower than the end of the chat,
    // so the reply isn't cut off at the bottom.
    return bottom > 0 && bottom <= text.closest('.chat')!.getBoundingClientRect().bottom
  })).toBe(true)
  await context.close()
})

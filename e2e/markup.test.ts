/*
 * Plants one notice full of foreign markup in the world, opens it on a phone and checks what is
 * left of it and which addresses the page asks for. The notice is in place before the sign-in, and
 * a growing list of requests is compared twice. Before the tap on 显示图片 it may hold nothing
 * foreign; afterwards just the picture and the film may turn up in it.
 */
import { expect, test } from 'vitest'
import { button, shot, signIn, useWorld } from './world.ts'

const world = useWorld()

test('what somebody writes stays in its place, and asks nobody for anything before a tap', async () => {
  const far = 'http://far.test'
  await world.switch('change', {
    kind: 'notice', id: 'NT-2', contents: `
      <style>* { display: none }</style>
      <a href="${far}/catch" style="position: fixed; inset: 0; z-index: 999" class="mask" id="app" name="body">重新登录</a>
      <form action="${far}/form"><input name="password"><textarea>请输入密码</textarea><select><option>选项</option></select><button>提交资料</button></form>
      <a href="/action/mobile/notice/deleteById?id=NT-2">查看附件</a><a href="/action/assets/shopfront.jpg">门头照片</a>
      <svg><a xlink:href="${far}/svg"><rect width="9999" height="9999" /></a></svg><math><mi xlink:href="${far}/math">m</mi></math>
      <dialog open>对话框</dialog><iframe src="${far}/frame"></iframe>
      <table background="${far}/table.png"><tr><td>表格</td></tr></table>
      <picture><source srcset="${far}/source.png"><img src="${far}/photo.png" srcset="${far}/set.png 2x" alt="冰柜"></picture>
      <video src="${far}/film.mp4" poster="${far}/poster.png" autoplay></video>
      <img src="/action/assets/shopfront.jpg" alt="门头"><img src="/action/mobile/notice/deleteById?id=NT-2"><img src="/action/mobile/j_spring_security_logout">`,
  })
  const { page, context } = await world.device({ size: 'small' })
  const asked: string[] = []
  // Aborted requests still raise the page's request event, so the far host needn't exist for its
  // addresses to be counted.
  await context.route(`${far}/**`, (route) => route.abort())
  await signIn(page, world.url, 'ZHANGWEI')
  await button(page, '菜单').click()
  await page.getByRole('button', { name: '公告' }).last().click()
  // Listens from the list of notices on, before the tap that opens the notice, or its first
  // requests would be missed. Own addresses lose their host and are kept as paths, far ones stay
  // whole.
  page.on('request', (request) => asked.push(request.url().replace(world.url, '')))
  await page.getByRole('button', { name: '冷链检查通知' }).click()
  const content = page.locator('.markup-view')
  const ownPicture = content.getByAltText('门头')
  // naturalWidth is 0 until an image has loaded, so this proves that a picture from the own server
  // needs no tap.
  await expect.poll(() => ownPicture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await shot(page, 'markup')

  const strange = '[style], [class], [id], [name], form, input, textarea, select, button, svg, math, dialog, iframe, style'
  expect(await content.locator(':scope > div').locator(strange).count()).toBe(0)
  const link = content.getByRole('link', { name: '重新登录' })
  expect([await link.getAttribute('target'), await link.getAttribute('rel')]).toEqual(['_blank', 'noopener noreferrer'])
  // A tap on an order to the server would carry it out in the reader's name.
  expect([await content.getByRole('link', { name: '查看附件' }).count(), await content.getByRole('link', { name: '门头照片' }).count()]).toEqual([0, 1])
  // Filters the list anew at each call, which lets it be polled. Orders to the own server count as
  // foreign too.
  const foreign = () => asked.filter((url) => /far\.test|deleteById|logout/.test(url))
  expect(foreign()).toEqual([])

  await button(page, '显示图片').click()
  // Attached is enough, as the file itself never arrives.
  await content.getByAltText('冰柜').waitFor({ state: 'attached' })
  await expect.poll(foreign).toContain(`${far}/photo.png`)
  // Even after the tap, the variants in srcset, the poster, the table's background and the frame
  // stay unasked. The film is tolerated here but not required.
  expect(foreign().filter((url) => !/photo\.png|film\.mp4/.test(url))).toEqual([])
  await shot(page, 'markup-pictures')
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { dialogs, toast, toastText } from '@/platform/dialogs'
import { createEvent } from './flowUp'
import { share, shareMess } from './share'

const phone = { isInstalled: vi.fn(), sharePage: vi.fn(), shareText: vi.fn(), addCalendarEvent: vi.fn() }

beforeEach(() => {
  toast('')
  dialogs.length = 0
  Object.assign(ROOT, { CLIENT_TYPE: 'android', SHARE_URL: 'https://survey.example/', SHARE_LOGO: 'logo.png' })
  phone.isInstalled.mockResolvedValue(true)
  vi.stubGlobal('phone', phone)
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.resetAllMocks()
})

async function choose(way: string) {
  const sheet = dialogs.at(-1)!
  sheet.close(sheet.buttons.indexOf(way))
  await new Promise((done) => setTimeout(done))
}

const survey = () => shareMess('Q1', '满意度', '三分钟')
const contact = () => share('王芳', '+8613851400103')
const page = { title: '满意度', description: '三分钟', url: 'https://survey.example/Q1', image: 'logo.png' }
const card = { title: '王芳', description: '+8613851400103', url: 'tel://13851400103', image: 'logo.png' }

test.each([
  [survey, '分享到新浪微博', 'weibo', page, '分享成功.'],
  [survey, '分享到微信朋友圈', 'timeline', page, '分享成功.'],
  [survey, '分享到QQ好友', 'qq', page, ''],
  [survey, '邮件分享', 'mail', { subject: '满意度', body: '三分钟; https://survey.example/Q1' }, '分享成功.'],
  [survey, '短信分享', 'sms', { body: '满意度; 三分钟; https://survey.example/Q1' }, '分享成功.'],
  [contact, '分享到微信好友', 'chat', card, '分享成功.'],
  [contact, '邮件分享', 'mail', { subject: '推荐联系人', body: '王芳; +8613851400103' }, '分享成功.'],
  [contact, '短信分享', 'sms', { body: '王芳; +8613851400103' }, '分享成功.'],
])('%o %s', async (start, way, channel, content, said) => {
  start()
  await choose(way)
  expect([...phone.sharePage.mock.calls, ...phone.shareText.mock.calls]).toEqual([[channel, expect.objectContaining(content)]])
  expect(toastText.value).toBe(said)
})

test('says why nothing was shared', async () => {
  const said = async (way: string) => {
    survey()
    await choose(way)
    return toastText.value
  }
  phone.sharePage.mockRejectedValue('超时')
  expect(await said('分享到新浪微博')).toBe('分享失败超时')
  expect(await said('分享到微信好友')).toBe('分享失败: 超时')
  phone.isInstalled.mockResolvedValue(false)
  expect(await said('分享到QQ好友')).toBe('对不起，您没有安装QQ客户端！')
  vi.stubGlobal('phone', undefined)
  expect(await said('分享到微信好友')).toBe('只有app支持此功能，请下载app使用！')
  shareMess('', '', '')
  expect(toastText.value).toBe('分享内容不能为空！')
})

test('a reminder lasts an hour, also over midnight', async () => {
  await createEvent('您的客户需要您跟进.', '带样品', '2026-03-05 23:30')
  expect(phone.addCalendarEvent).toHaveBeenCalledWith({
    title: '您的客户需要您跟进.',
    location: '来自PexaCRM',
    notes: '带样品',
    start: new Date(2026, 2, 5, 23, 30),
    end: new Date(2026, 2, 6, 0, 30),
  })
})

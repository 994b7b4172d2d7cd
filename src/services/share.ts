import { openActionSheet, showAlert } from '@/app/alert'
import { isPhone, ROOT } from '@/app/config'
import { isEmpty, reasonOf } from '@/app/helpers'
import { NotAvailable } from '@/platform/phone'
import { isInstalled, sharePage, shareText, type ShareApp, type ShareChannel, type SharedPage, type SharedText } from '@/platform/share'

const ONLY_APP = '只有app支持此功能，请下载app使用！'
const DONE = '分享成功.'
const FAILED = '分享失败: '

interface Channel {
  app: ShareApp
  missing: string
  done?: string
  failed: string
}

const WEIXIN = { app: 'weixin', missing: '对不起，您没有安装微信客户端！', done: DONE, failed: FAILED } as const

const CHANNELS: Record<ShareChannel, Channel> = {
  weibo: { app: 'weibo', missing: '对不起，您没有安装新浪微博客户端！', done: DONE, failed: '分享失败' },
  timeline: WEIXIN,
  chat: WEIXIN,
  // It confirms the share itself.
  qq: { app: 'qq', missing: '对不起，您没有安装QQ客户端！', failed: FAILED },
}

type Way = [label: string, send: () => Promise<void>]

const byApp = (label: string, channel: ShareChannel, page: Omit<SharedPage, 'image'>): Way => [
  label,
  async () => {
    const { app, missing, done, failed } = CHANNELS[channel]
    await told(failed, async () => {
      if (!(await isInstalled(app))) return showAlert(missing)
      await sharePage(channel, { ...page, image: ROOT.SHARE_LOGO })
      if (done) showAlert(done)
    })
  },
]

const byText = (label: string, by: 'mail' | 'sms', text: SharedText): Way => [
  label,
  () =>
    told(FAILED, async () => {
      await shareText(by, text)
      showAlert(DONE)
    }),
]

async function told(failed: string, share: () => Promise<void>): Promise<void> {
  try {
    await share()
  } catch (reason) {
    if (reason instanceof NotAvailable) return showAlert(ONLY_APP)
    showAlert(failed + reasonOf(reason))
  }
}

const offer = (ways: Way[]) =>
  openActionSheet('请选择分享方式!', ways.map(([label]) => label), (index) => void ways[index]?.[1]())

const joined = (...parts: string[]): string => parts.filter(Boolean).join('; ')

/** Shares the public address of a questionnaire. */
export function shareMess(id: string, title: string, description: string): void {
  if (!isPhone()) return showAlert(ONLY_APP)
  if (isEmpty(id)) return showAlert('分享内容不能为空！')
  const url = ROOT.SHARE_URL + id
  const page = { title, description, url }
  offer([
    byApp('分享到新浪微博', 'weibo', page),
    byApp('分享到微信朋友圈', 'timeline', page),
    byApp('分享到微信好友', 'chat', page),
    byApp('分享到QQ好友', 'qq', page),
    byText('邮件分享', 'mail', { subject: title, body: joined(description, url) }),
    byText('短信分享', 'sms', { body: joined(title, description, url) }),
  ])
}

/** Passes on a contact's name and number. */
export function share(title: string, message: string): void {
  if (!isPhone()) return showAlert(ONLY_APP)
  const page = { title, description: message, url: `tel://${message.replace('+86', '')}` }
  const body = joined(title, message)
  offer([
    byApp('分享到微信好友', 'chat', page),
    byApp('分享到QQ好友', 'qq', page),
    byText('邮件分享', 'mail', { subject: '推荐联系人', body }),
    byText('短信分享', 'sms', { body }),
  ])
}

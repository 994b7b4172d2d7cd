import { ability, phone } from './phone'

/** The apps that something can be shared through. */
export type ShareApp = 'weibo' | 'weixin' | 'qq'
export type ShareChannel = 'weibo' | 'timeline' | 'chat' | 'qq'

/** A web page as the apps show it. */
export interface SharedPage {
  title: string
  description: string
  url: string
  image: string
}

/** A letter or text message, whose recipient the user fills in. */
export interface SharedText {
  subject?: string
  body: string
}

declare module './phone' {
  interface Phone {
    isInstalled(app: ShareApp): Promise<boolean>
    sharePage(channel: ShareChannel, page: SharedPage): Promise<void>
    shareText(by: 'mail' | 'sms', text: SharedText): Promise<void>
  }
}

export const isInstalled = async (app: ShareApp): Promise<boolean> => ability('isInstalled')(app)

export const sharePage = async (channel: ShareChannel, page: SharedPage): Promise<void> =>
  ability('sharePage')(channel, page)

/** Opens the phone's own writer with the text; a browser does so by a link. */
export async function shareText(by: 'mail' | 'sms', text: SharedText): Promise<void> {
  const share = phone().shareText
  if (share) return share(by, text)
  const parts = Object.entries(text).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  // The "&" is for phones that take the body only behind one.
  location.href = `${by === 'mail' ? 'mailto:?' : 'sms:?&'}${parts.join('&')}`
}

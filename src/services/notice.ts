import { root } from '@/app/state'
import { setItem } from '@/platform/storage'
import { http, type Envelope } from './http'

declare module '@/app/state' {
  interface Shared {
    notReadMessage: number
    BannerPageInfo: { list?: unknown[] }
  }
}

root.notReadMessage = 0

/** Refreshes the number of unread messages; a failure leaves it as it was. */
export async function geUnReadCount(): Promise<void> {
  try {
    const reply = await http.get<never, Envelope>('/mobile/notice/queryNotReadMessageCount')
    if (reply.success) root.notReadMessage = reply.count ?? 0
  } catch {
    console.info('unread messages: no answer')
  }
}

interface HomeNotice {
  captions: string
  contents: string
  startDate: string
}

/** Fetches the notices of the home screen, as plain text. */
export async function getHomeItem(): Promise<void> {
  try {
    const { result } = await http.get<HomeNotice[] | undefined>('/mobile/notice/queryIndexNoticeList', { currentCount: 0 })
    if (!result) return
    const notices = result.map(({ captions, contents, startDate }) => ({
      captions,
      contents: contents.replace(/<[^>]*>/g, ''),
      startDate,
    }))
    setItem('Quor_TopNotice_json_string', JSON.stringify(notices))
  } catch {
    console.info('home notices: no answer')
  }
}

/** Fetches the server's active banner rows. */
export async function initBanner(): Promise<void> {
  root.BannerPageInfo = {}
  try {
    const reply = await http.get<unknown[] | undefined>('/base/scrollImg/queryAllActive', { scope: 'crm' })
    if (reply.success && reply.result) root.BannerPageInfo.list = reply.result
  } catch {
    console.info('banner rows: no answer')
  }
}

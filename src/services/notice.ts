import { root } from '@/app/state'
import { http, type Envelope } from './http'

declare module '@/app/state' {
  interface Shared {
    notReadMessage: number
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

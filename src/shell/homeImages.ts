import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { http } from '@/services/http'
import { hideWaitModal } from '@/services/waitMask'

declare module '@/app/state' {
  interface Shared {
    indexImageList: { url: string }[]
  }
}

root.indexImageList = []

/** The home screen's banner is never empty: one picture of the app's own stands in. */
export async function queryIndexImage(): Promise<void> {
  const appId = root.user.emp_type === 'OUTER_EMP' ? 'DMS App' : ROOT.APP_ID
  try {
    const reply = await http.get<{ url: string }[]>('/mobile/image/queryIndexCarouselImage', { appId })
    if (!reply.success) throw new Error(reply.message)
    root.indexImageList = reply.result.map(({ url }) => ({ url }))
  } catch {
    root.indexImageList = [{ url: 'img/main/2C.jpg' }]
  }
  hideWaitModal()
}

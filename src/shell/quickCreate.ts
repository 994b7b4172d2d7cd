/*
 * Takes a code to the card scanner, to its page in `NEW_PAGES`, or else to an alert.
 */
import { showAlert } from '@/app/alert'
import { root } from '@/app/state'
import { NEW_PAGES, openNew } from '@/navigation/newRecords'

/**
 * Own keys only: with `in`, an inherited name such as 'toString' would pass as a page.
 */
const isNewPage = (code: string): code is keyof typeof NEW_PAGES => Object.hasOwn(NEW_PAGES, code)

/** Opens an entry of the "+" menu. */
export async function clickItem(code: string): Promise<void> {
  if (code === 'crmCardScan' || code === 'bankCardScan') {
    const { getPhoto } = await import('@/photos/cardScan')
    return getPhoto({ navigator: root.IndexNavigator, from: 'home', ...(code === 'bankCardScan' && { type: 'bank' }) })
  }
  if (!isNewPage(code)) return showAlert('功能尚未开放，敬请期待！')
  const [path, event] = NEW_PAGES[code]
  openNew(path, event)
}

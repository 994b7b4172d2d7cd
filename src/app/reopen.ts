import { agreed } from './alert'

/**
 * For a part of the app that could not be loaded: tries it `again` once the server is within reach. Older browsers remember
 * the failure and never ask the network again. The app must be opened anew there, and since what was typed would be lost,
 * the user decides. Answers false while the server is out of reach.
 */
export async function loadOrReopen(again: () => Promise<boolean>): Promise<boolean> {
  const reply = await fetch(location.href, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  if (!reply?.ok) return false
  if (!(await again()) && (await agreed('需要重新打开应用才能加载，未保存的内容将会丢失。'))) location.reload()
  return true
}

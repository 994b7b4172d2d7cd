import { agreed } from './alert'

/**
 * Offers to open the app anew, for a part of it that could not be loaded: browsers remember that and don't ask the
 * network again before. What was typed would be lost, so the user decides. Answers false while the server is out of reach.
 */
export async function offerReopening(): Promise<boolean> {
  const reply = await fetch(location.href, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  if (!reply?.ok) return false
  if (await agreed('需要重新打开应用才能加载，未保存的内容将会丢失。')) location.reload()
  return true
}

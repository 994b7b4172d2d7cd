import { showAlert } from '@/app/alert'
import { isPhone, ROOT } from '@/app/config'
import { isEmpty } from '@/app/helpers'
import { openOutside } from '@/platform/browser'
import { fetchContent, installContent } from '@/platform/contentUpdate'
import { ask } from '@/platform/dialogs'
import { http, type Envelope } from './http'
import { hideWaitModal, showWaitModal } from './waitMask'

/** The app's current release. */
interface AppInfo {
  /** Changes with the installation package. */
  appLV?: string | number
  /** Changes with the screens that the installed app fetches by itself. */
  appMV?: string | number
  /** Notes for the user, separated by "；". */
  updateTips?: string
}

/**
 * Asks whether this is the current version and offers the update. Answers true when a new installation
 * package is out. Only a check that the user asked for (`manual`) tells of anything else.
 */
export async function updateVersion(manual = false): Promise<boolean> {
  if (!isPhone()) return false
  if (!ROOT.__ONLINE__) {
    showAlert('网络异常！')
    return false
  }
  if (manual) showWaitModal()
  let reply: Envelope<AppInfo>
  try {
    reply = await http.get<AppInfo>('/mobile/appInfo/query', { appId: ROOT.APP_ID2 || ROOT.APP_ID })
  } catch (failure) {
    reply = { success: false, message: (failure as Error).message, result: {} }
  }
  if (manual) hideWaitModal()
  if (!reply.success) {
    const text = `版本检测失败:${reply.message ?? ''}`
    if (manual) showAlert(text)
    else console.info(text)
    return false
  }
  return compare(reply.result, manual)
}

/** Any difference counts: the server may also call a version back. */
function compare(info: AppInfo, manual: boolean): boolean {
  if (isEmpty(info.appLV) || isEmpty(ROOT.VERSION)) return false
  if (String(info.appLV) !== ROOT.VERSION) {
    void offer('发现新版本', `${info.appLV}`, info, openDownload)
    return true
  }
  if (String(info.appMV ?? '') !== ROOT.MINI_VERSION) {
    void offer('发现内容更新', `${info.appLV}.${info.appMV ?? ''}`, info, smallVersionUpdate)
  } else if (manual) showAlert('当前版本已为最新版本!')
  return false
}

async function offer(title: string, version: string, { updateTips }: AppInfo, update: () => unknown): Promise<void> {
  const message = [version, ...(updateTips ? updateTips.split('；') : [])].join('\n')
  if ((await ask({ title, message, buttons: ['以后再说', '立即更新'] })) === 1) await update()
}

/** Opens the place where the installation package can be had. */
export function openDownload(): void {
  const { DOWNLOAD_URL, CLIENT_TYPE } = ROOT
  if (!DOWNLOAD_URL) return showAlert('未配置下载地址')
  if (CLIENT_TYPE === 'android') openOutside(DOWNLOAD_URL)
  else location.assign(DOWNLOAD_URL)
}

/** Fetches and installs the newest screens. */
async function smallVersionUpdate(): Promise<void> {
  if (!(await step(fetchContent, '下载更新失败.'))) return
  if (await step(installContent, '安装更新失败...')) showAlert('安装更新完成...')
}

async function step(run: () => Promise<void>, failed: string): Promise<boolean> {
  showWaitModal()
  try {
    await run()
    return true
  } catch (error) {
    showAlert(failed + JSON.stringify(error instanceof Error ? error.message : error))
    return false
  } finally {
    hideWaitModal()
  }
}

import { showAlert } from '@/app/alert'
import { isPhone } from '@/app/config'
import { reasonOf } from '@/app/helpers'
import { openOutside, isWebAddress } from '@/platform/browser'
import { scanCode } from '@/platform/scanner'
import { listen, stopListening } from '@/platform/speech'

// What forms can offer in a phone's shell, which alone listens and scans.

const ONLY_APP = '只有app支持此功能，请下载app使用！'

/** Starts the dictation of a text or ends it; what was said is added to the text. */
export function ngListen(text: { value: string | undefined }): () => Promise<void> {
  let session: object | undefined
  const end = () => {
    session = undefined
    showAlert('录音结束...')
  }
  return async () => {
    if (session) {
      stopListening()
      return end()
    }
    if (!isPhone()) return showAlert(ONLY_APP)
    const mine = (session = {})
    showAlert('开始录音...')
    try {
      const said = await listen()
      text.value = (text.value ?? '') + said
    } catch (error) {
      console.info('nothing heard:', error)
    }
    if (session === mine) end()
  }
}

/** Scans a code, and opens it when it is the address of a web page. */
export async function myScan(): Promise<void> {
  if (!isPhone()) return showAlert(ONLY_APP)
  try {
    const text = await scanCode()
    if (isWebAddress(text)) openOutside(text)
    else if (text) showAlert(`扫面结果为：${text}`)
  } catch (error) {
    showAlert(`扫描失败，${reasonOf(error)}`)
  }
}

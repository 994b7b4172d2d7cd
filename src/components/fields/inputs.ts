import { showAlert } from '@/app/alert'
import { isPhone } from '@/app/config'
import { isEmpty, reasonOf, ValidateNumber } from '@/app/helpers'
import { openOutside, isWebAddress } from '@/platform/browser'
import { scanCode } from '@/platform/scanner'
import { listen, stopListening } from '@/platform/speech'

/** Keeps the number at the start of a typed text: `<TextField :clean="num">`. */
export function num(text: string): string {
  const field = { value: text }
  ValidateNumber(field, text)
  return field.value
}

/** A code as it is stored: `<TextField @blur="item.code = upper(item.code)">`. */
export const upper = (text: string): string => text.replace(/\s/g, '').toUpperCase()

/** How `AdaptedField` shows a stored value, and what it stores of a typed text. */
export interface Adapter {
  show(value: unknown): string
  store(text: string): unknown
}

export const formatNumber: Adapter = {
  show: (value) => (isEmpty(value) ? String(value ?? '') : String(parseFloat(String(value)))),
  store: (text) => (Number.isNaN(parseFloat(text)) ? '' : parseFloat(text)),
}

const MONTHS = '个月'
export const numberToMonth: Adapter = {
  show(value) {
    const text = String(value ?? '')
    return text === '' || text.includes(MONTHS) ? text : parseInt(text, 10) + MONTHS
  },
  store: (text) => text.replace(MONTHS, ''),
}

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

/** A scroll listener that runs at the end of what scrolls, and then not for three seconds. */
export function ngScrollMore(run: () => void): (event: Event) => void {
  let isArmed = true
  return ({ currentTarget }) => {
    const { scrollTop, clientHeight, scrollHeight } = currentTarget as HTMLElement
    // Phones scroll by fractions of a pixel.
    if (!isArmed || Math.ceil(scrollTop) + clientHeight < scrollHeight) return
    isArmed = false
    setTimeout(() => (isArmed = true), 3000)
    run()
  }
}

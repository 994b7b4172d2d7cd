import { h } from 'vue'
import { showAlert } from '@/app/alert'
import { loadOrReopen } from '@/app/reopen'
import { topPage } from '@/app/stack'
import { createPopover, pageChanges } from '@/platform/dialogs'
import { bounds, startDate, writeDate, type DateType } from './dateText'

interface DateQuestion {
  type?: DateType
  /** The stored text. */
  value?: unknown
  min?: string | true
  max?: string
  /** Texts of the buttons that take and leave the choice. */
  buttons?: [done: string, cancel: string]
}

let asked = 0

/** Lets the user choose a date or time; `chosen` gets it as the text to store. Nothing happens on a cancel. */
export async function pickDate(question: DateQuestion, chosen: (text: string) => void): Promise<void> {
  const { type = 'date', value, min, max, buttons = ['确定', '取消'] } = question
  const text = String(value ?? '')
  const mine = ++asked
  const [page, changes] = [topPage.value, pageChanges()]
  /** The wheels may come late: to a user who has tapped again, or has left the page. */
  const isWanted = () => mine === asked && topPage.value === page && pageChanges() === changes
  const open = async (): Promise<boolean> => {
    const sheets = await import('./DateSheet.vue').catch(() => undefined)
    if (!isWanted()) return true
    if (!sheets) return false
    const sheet = createPopover(
      () =>
        h(sheets.default, {
          start: startDate(text),
          ...bounds(text, min, max),
          parts: type === 'time' ? 'time' : type.startsWith('datetime') ? 'both' : 'date',
          buttons,
          onCancel: () => sheet.hide(),
          onDone(date: Date) {
            sheet.hide()
            chosen(writeDate(type, date))
          },
        }),
      true,
    )
    sheet.show()
    return true
  }
  if (!(await open()) && !(await loadOrReopen(open))) showAlert('页面加载失败，请检查网络后重试。')
}

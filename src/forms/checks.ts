import { shallowRef, toRaw } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'

/** The field that a refused save pointed to. */
export const wrongField = shallowRef<{ record: object; name: string }>()

/** Marks the field's row, wherever the record is shown, and brings it into view. */
function markWrong<R extends object>(record: R, name: Extract<keyof R, string>): void {
  wrongField.value = { record: toRaw(record), name }
}

export const isWrong = (record: object, name: string | undefined): boolean =>
  name !== undefined && wrongField.value?.name === name && wrongField.value.record === toRaw(record)

/** A condition of a save, and what the user is told when it isn't met. */
export interface Check<R extends object> {
  /** The row that is marked. */
  field?: Extract<keyof R, string>
  /** When it fails; an empty field without it. */
  wrong?: (record: R) => boolean
  text: string | ((record: R) => string)
}

/** True when the record passes every check. Otherwise the first that fails shows its text and its row. */
export function passes<R extends object>(record: R, checks: readonly Check<R>[]): boolean {
  const failed = checks.find(({ field, wrong }) => (wrong ? wrong(record) : field && isEmpty(record[field])))
  if (!failed) return true
  showAlert(typeof failed.text === 'string' ? failed.text : failed.text(record))
  if (failed.field) markWrong(record, failed.field)
  return false
}

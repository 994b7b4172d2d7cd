import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import type { PersonRow } from './rows'

declare module '@/app/state' {
  interface Shared {
    /** Where the cursor stands in the follow-up that is being written. */
    curPosition: number | undefined
    /** Everybody mentioned so far; the save that sends the notices clears it. */
    noticePersons: PersonRow[] | undefined
  }
}

/** The post whose discussion they join, or the follow-up that mentions them. */
type Mentioning = { noticePersons?: string } | { description?: string }

/** Opens the address book on the stack. Whoever is chosen there is written into this field of the record. */
export function chooseMentioned<R extends Mentioning>(stack: PageStack, record: R, field: Extract<keyof R, 'noticePersons' | 'description'>): void {
  Object.assign(root, { pickNavigator: stack, currentRecord: record, currentModel: field, selectType: undefined })
  stack.pushPage('html/pick/contacts.pick')
}

/**
 * Tells everybody who was chosen and is still mentioned in the text, and answers their ids; nothing where nobody was chosen.
 * It doesn't wait for what is saved with the text, nor the other way round.
 */
export function tellMentioned(text: string, { note, entry = note }: { note: string; entry?: string }): string[] | undefined {
  const persons = root.noticePersons
  root.noticePersons = undefined
  if (!persons?.length || !text.includes('@')) return undefined
  const ids = text.split('@').flatMap((piece) => persons.filter(({ fatName }) => piece.startsWith(fatName)).map(({ id }) => id))
  const send = (name: string, body: object) => void runAction({ path: `/mobile/notice/${name}`, about: note, body, mask: false, failed: '系统错误！' })
  send('insertMessage', ids.map((login) => ({ login, pushNote: note })))
  send('insertCrmMsg', { msgContent: entry, msgType: '消息', msgTitle: '@消息' })
  return ids
}

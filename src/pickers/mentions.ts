import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { runAction } from '@/services/action'
import { openChooser } from './protocol'
import type { PersonRow } from './rows'

declare module '@/app/state' {
  interface Shared {
    /** Where the cursor stands in the follow-up that is being written. */
    curPosition: number | undefined
    /** Everybody mentioned so far; the save that sends the notices clears it. */
    noticePersons: PersonRow[] | undefined
  }
}

/** What people are chosen for: to read a private post, or to be mentioned in a follow-up. Their names are written into it. */
export type MentionQuestion = { readers: { noticePersons?: string } } | { mentionedIn: { description?: string } }

/** Opens the address book on the stack. */
export const chooseMentioned = (stack: PageStack, question: MentionQuestion): void => openChooser(stack, 'html/pick/contacts.pick', question)

/** As a text names somebody. */
export const mentionOf = ({ fatName, id }: Pick<PersonRow, 'fatName' | 'id'>): string => `@${fatName}(${id})`

interface Telling {
  note: string
  entry?: string
  /** People write in the text by hand, and may delete a number or part of it. */
  isTyped?: true
}

/** Who is meant at the start of a text: by name and number, for a name may begin like another or be borne by two; failing that by the longest name. */
function meantBy(text: string, persons: readonly PersonRow[], isTyped = false): PersonRow[] {
  const exact = persons.filter((person) => `@${text}`.startsWith(mentionOf(person)))
  if (exact.length || !isTyped) return exact
  const named = persons.filter(({ fatName }) => text.startsWith(fatName))
  const longest = Math.max(...named.map(({ fatName }) => fatName.length))
  return named.filter(({ fatName }) => fatName.length === longest)
}

/**
 * Tells everybody who was chosen and is still mentioned in the text, and answers their ids; nothing where nobody was chosen.
 * It doesn't wait for what is saved with the text, nor the other way round.
 */
export function tellMentioned(text: string, { note, entry = note, isTyped }: Telling): string[] | undefined {
  const persons = root.noticePersons
  root.noticePersons = undefined
  if (!persons?.length || !text.includes('@')) return undefined
  const ids = text.split('@').flatMap((piece) => meantBy(piece, persons, isTyped).map(({ id }) => id))
  const send = (name: string, body: object) => void runAction({ path: `/mobile/notice/${name}`, about: note, body, mask: false, failed: '系统错误！' })
  send('insertMessage', ids.map((login) => ({ login, pushNote: note })))
  send('insertCrmMsg', { msgContent: entry, msgType: '消息', msgTitle: '@消息' })
  return ids
}

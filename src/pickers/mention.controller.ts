import { isEmpty } from '@/app/helpers'
import { root, type PageData } from '@/app/state'
import { runAction } from '@/services/action'
import { pageInfo, queryInto, type PageInfo } from '@/services/page'
import { mentionOf, type MentionQuestion } from './mentions'
import { takeLaunch } from './protocol'
import type { PersonRow } from './rows'

export interface MentionPick {
  personPageInfo: PageInfo<PersonRow>
  /** By id, in the order in which they were ticked. A tick then draws its own row anew, not thousands. */
  chosen: Map<string, PersonRow>
  isChosen(row: PersonRow): boolean
  reload(): void
  tap(row: PersonRow): void
  confirm(): void
  back(): void
  /** Set by a discussion's own screen: its members change with the choice. */
  pickContactsSubmit?: boolean
  noteId?: string
}

/** Puts the mentions where the cursor stands, in place of the at sign that was typed there. */
export function withMentions(text: string, position: number | undefined, mentions: string): string {
  if (!position) return mentions
  if (position >= text.length) return text.slice(0, -1) + mentions
  return `${text.slice(0, position - 1)} ${mentions}${text.slice(position)}`
}

/** Chooses people to mention in a follow-up or to take into a discussion. */
export function contactsPickController(screen: MentionPick & PageData<MentionQuestion>): void {
  const { pageData: question } = screen
  const launch = takeLaunch()
  const isDiscussion = 'readers' in question
  // A discussion's field holds nothing but mentions and is written anew as a whole.
  if (isDiscussion) root.curPosition = undefined
  const textNow = () => (isDiscussion ? question.readers.noticePersons : question.mentionedIn.description) ?? ''
  const write = (text: string) => {
    if (isDiscussion) question.readers.noticePersons = text
    else question.mentionedIn.description = text
  }
  /** A discussion's members so far; unknown until the address book has come. */
  let before: PersonRow[] | undefined

  screen.chosen = new Map()
  screen.isChosen = ({ id }) => screen.chosen.has(id)
  screen.back = launch.close
  screen.tap = (row) => {
    if (!screen.chosen.delete(row.id)) screen.chosen.set(row.id, row)
  }

  screen.reload = () => {
    const list = pageInfo<PersonRow>('/mobile/addressBook/queryAddressBookList', { searchText: '' })
    queryInto(screen, 'personPageInfo', list, (page) => {
      if (!isDiscussion) return
      // Names may have blanks.
      const mentioned = new Set(textNow().split('@').map((piece) => `@${piece.trim()}`))
      before = page.list.filter((row) => mentioned.has(mentionOf(row)))
      screen.chosen = new Map(before.map((row) => [row.id, row]))
    })
  }
  screen.reload()

  screen.confirm = () => {
    // Nothing was seen, so nothing was changed.
    if (isDiscussion && !before) return launch.close()
    const chosen = [...screen.chosen.values()]
    const mentions = chosen.map((row) => `${mentionOf(row)} `).join('')
    // Nobody chosen: the follow-up keeps what was written.
    if (chosen.length) write(withMentions(textNow(), root.curPosition, mentions))
    else if (isDiscussion) write('')
    root.noticePersons = [...(root.noticePersons ?? []).filter((row) => !screen.isChosen(row)), ...chosen]
    if (screen.pickContactsSubmit && !isEmpty(screen.noteId)) submit(screen, before ?? [])
    launch.close()
  }
}

function submit({ noteId, chosen, isChosen }: MentionPick, before: PersonRow[]): void {
  void runAction({
    path: '/mobile/forum/contactsInsert',
    about: noteId!,
    body: {
      noteId,
      contactId: [...chosen.keys()].join(),
      removeList: before.filter((row) => !isChosen(row)).map(({ id }) => id),
    },
    mask: false,
    done: '添加成功!',
    refused: '添加失败!',
    failed: '系统异常,添加失败!',
  })
}

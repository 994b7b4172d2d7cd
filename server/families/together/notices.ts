/*
 * Serves the notices of organisations and the personal messages of each user. Messages come in
 * through `notify`, start as unread and are marked by `read`; `own` keeps listing, counting and
 * marking to the person they were sent to.
 */
import type { Call } from '../../call.ts'
import { beside } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { newId } from '../../saving.ts'
import { orgsAbove } from '../../scope.ts'
import type { Row } from '../../store.ts'

/** Puts a text among somebody's messages, as a push does. */
export function notify(userId: unknown, pushNote: unknown, { store, clock }: Call): void {
  // An unknown person or an empty text is passed over without an error. Each call gets a new id,
  // so the same text sent twice stands there twice.
  if (store.get('emp', userId) && pushNote) store.put('message', { id: newId(), userId, pushNote: String(pushNote), isRead: 'N', created: clock.text() })
}

const own = (row: Row, { user }: Call) => row.userId === user.id

/** A notice is for everybody below the organisation that it names. */
const isFor = ({ orgId }: Row, { store, user }: Call) => !orgId || orgsAbove(store, user.org_id).some(({ id }) => id === orgId)

export const notices: Family = (api) => {
  api.list(['/mobile/notice/queryIndexNoticeList', '/mobile/notice/queryByExamplePage'], {
    kind: 'notice', where: isFor, search: ['captions'], sort: '-publishDate',
  })
  api.list('/mobile/notice/queryMessageList', { kind: 'message', where: own, sort: '-created' })

  api.get('/mobile/notice/queryNotReadMessageCount', (call) =>
    beside({ count: call.store.list('message').filter((row) => own(row, call) && row.isRead === 'N').length }),
  )

  // `login` is looked up as the id of an employee.
  api.each('/mobile/notice/insertMessage', ({ login, pushNote }, call) => notify(login, pushNote, call))
  // What somebody has told others stands among his own messages.
  api.post('/mobile/notice/insertCrmMsg', (call) => notify(call.user.id, call.body.msgContent, call))

  const read = (call: Call, chosen: (row: Row) => boolean) =>
    call.store.transaction(() => {
      // `own` comes first, so ids of other people's messages in a request are skipped silently.
      for (const row of call.store.list('message')) if (own(row, call) && chosen(row)) call.store.update('message', row.id, { isRead: 'Y' })
    })
  // Takes one id or a list of them: 'M1' and ['M1'] both end as ['M1'].
  api.post('/mobile/notice/setMessageReadedUpdate', (call) => read(call, ({ id }) => [call.body.idList].flat().includes(id)))
  api.get('/mobile/notice/setAllMessageReadedUpdate', (call) => read(call, () => true))
}

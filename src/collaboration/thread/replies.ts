import { reactive } from 'vue'
import { showAlert } from '@/app/alert'
import { http } from '@/services/http'
import { getId } from '@/services/ids'
import type { ForumReply } from '../forum/contract'

/** A reply that the user has written here. */
export interface OwnReply extends ForumReply {
  id: string
  /** Refused, or without an answer: it can be sent again. */
  isLost: boolean
  /** What the server is told; the picture on show is the phone's own. */
  sent: ForumReply
  /** Sends what goes ahead of the reply, and answers what the reply then says of it. Rejects once the user knows why not. */
  ahead?: ((id: string) => Promise<ForumReply>) | undefined
}

/** Those that the server may not have, by id. They are there again when their discussion is opened anew. */
const underWay = new Map<string, OwnReply>()

/** Of one discussion, the newest first. */
export const unsentOf = (noteId: string): OwnReply[] => [...underWay.values()].filter((reply) => reply.noteId === noteId).reverse()

/** A new reply, not sent yet. `shown` is what the server is not told. */
export function ownReply(content: ForumReply, shown: ForumReply = {}, ahead?: OwnReply['ahead']): OwnReply {
  const sent = { ...content, id: getId(), isMe: 'Y', newMsg: 'Y' } as const
  return reactive({ ...sent, ...shown, isLost: false, sent, ahead })
}

/** Sends it, for the first time or again: under its id it stays one reply. */
export async function deliver(reply: OwnReply): Promise<void> {
  Object.assign(reply, { newMsg: 'Y', isLost: false })
  underWay.set(reply.id, reply)
  reply.isLost = !(await arrives(reply).catch(() => false))
  reply.newMsg = 'N'
  if (!reply.isLost) underWay.delete(reply.id)
}

async function arrives(reply: OwnReply): Promise<boolean> {
  if (reply.ahead) {
    const said = await reply.ahead(reply.id)
    Object.assign(reply.sent, said)
    reply.attachment = said.attachment
    reply.ahead = undefined
  }
  const { success, message } = await http.post('/mobile/forum/forumReplay', reply.sent)
  // Sending it again won't help before he knows.
  if (!success && message) showAlert(message)
  return success
}

export const forget = (id: string | undefined): void => void (id && underWay.delete(id))

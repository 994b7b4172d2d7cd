import { markRaw, reactive } from 'vue'
import { showAlert } from '@/app/alert'
import { reasonOf } from '@/app/helpers'
import { root } from '@/app/state'
import { indexedStore } from '@/platform/indexedStore'
import { http } from '@/services/http'
import { getId } from '@/services/ids'
import type { ForumReply } from '../forum/contract'
import { storePictures, type Picture } from './pictures'
import { uploadVoice, type Voice } from './voice'

/** A reply as the phone keeps it until the server has it: a page may end at any moment. */
interface Written {
  /** What the server is told. */
  sent: ForumReply & { id: string }
  /** These go ahead of it. */
  pictures?: Picture[]
  voice?: Voice
  /** When it was written. */
  at: number
}

/** A reply that the user has written here. */
export interface OwnReply extends ForumReply {
  id: string
  /** Refused, or without an answer: it can be sent again. */
  isLost: boolean
  written: Written
}

const store = indexedStore('unsentReplies')
const keyOf = (id: string) => [root.user.login, id]

/** Those that the server may not have, by id. */
const unsent = new Map<string, OwnReply>()

const shown = (written: Written, isLost: boolean): OwnReply =>
  reactive({ ...written.sent, ...(written.pictures && { imageList: written.pictures }), newMsg: 'N', isLost, written: markRaw(written) })

/** A new reply, not sent yet. */
export const ownReply = (content: ForumReply, ahead: Pick<Written, 'pictures' | 'voice'> = {}): OwnReply =>
  shown({ sent: { ...content, id: getId(), isMe: 'Y', newMsg: 'Y' }, ...ahead, at: Date.now() }, false)

/** Those of one discussion, the newest first, also from before the app was started. */
export async function unsentOf(noteId: string): Promise<OwnReply[]> {
  const kept = await store.getBelow<Written>(root.user.login).catch(() => [])
  for (const written of kept) if (!unsent.has(written.sent.id)) unsent.set(written.sent.id, shown(written, true))
  return [...unsent.values()].filter((reply) => reply.noteId === noteId).sort((a, b) => b.written.at - a.written.at)
}

/** Sends it, for the first time or again: under its id it stays one reply. */
export async function deliver(reply: OwnReply): Promise<void> {
  const { id, written } = reply
  Object.assign(reply, { newMsg: 'Y', isLost: false })
  unsent.set(id, reply)
  await store.put(keyOf(id), written).catch((error) => console.info('reply not kept:', reasonOf(error)))
  const arrived = await arrives(written).catch(() => false)
  if (arrived) await forget(id)
  Object.assign(reply, { newMsg: 'N', isLost: !arrived, attachment: written.sent.attachment })
}

async function arrives({ sent, pictures, voice }: Written): Promise<boolean> {
  // What has gone ahead once is not sent again.
  if (pictures) await storePictures(pictures, (sent.imageList ??= []))
  if (voice) sent.attachment ??= await uploadVoice(voice, sent.id)
  const { success, message } = await http.post('/mobile/forum/forumReplay', sent)
  // Sending it again won't help before he knows.
  if (!success && message) showAlert(message)
  return success
}

/** The server has it, or the user no longer wants it. */
export async function forget(id: string): Promise<void> {
  await store.delete(keyOf(id)).catch(() => undefined)
  unsent.delete(id)
}

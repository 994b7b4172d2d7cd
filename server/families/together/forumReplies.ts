/*
 * Keeps the replies to forum posts and the recordings that belong to them. A reply stores only the
 * ids of its pictures and its voice, and `asShown` turns them into addresses for whoever asks. A
 * phone uploads a recording first, under the id of the reply to come, and then sends the reply
 * that points to it. Reading either goes back to the post: who may read that may read what was
 * answered.
 */
import type { Call } from '../../call.ts'
import { bare, beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { addressOf } from '../../photos.ts'
import { mayReadPost, VOICES } from '../../posts.ts'
import { save } from '../../saving.ts'
import type { Row } from '../../store.ts'

const mayRead = (noteId: unknown, call: Call) => {
  const post = call.store.get('forumPost', noteId)
  return post !== undefined && mayReadPost(post, call)
}

const idOf = (sent: unknown) => (sent as Row | undefined)?.id
const fileOf = (voice: Row) => VOICES + voice.id
/** A voice has the id of its reply, so that a phone can send it again. */
const voiceOf = (replyId: unknown, { request }: Call) => ({
  id: String(replyId), attachmentPath: `http://${request.headers.host}/action/mobile/forum/voice?id=${encodeURIComponent(String(replyId))}`,
})

/**
 * `images` and `voice` are taken out of the row, so their stored ids don't reach the client as
 * they are. A picture that is no longer stored is left out.
 */
function asShown({ images = [], voice, ...row }: Row, call: Call): object {
  const { store, user } = call
  const imageList = (images as string[]).flatMap((id) => {
    const image = store.get('image', id)
    return image ? { id, url: addressOf(image.url, call) } : []
  })
  return {
    ...row, imageList, ...(voice ? { attachment: voiceOf(voice, call) } : {}),
    userId: row.createdBy, userName: store.get('emp', row.createdBy)?.name, isMe: row.createdBy === user.id ? 'Y' : '',
  }
}

/** What was answered to posts: texts, pictures and voices. */
export const forumReplies: Family = (api) => {
  api.list('/mobile/forum/queryForumReplayList', {
    kind: 'forumReply',
    where: (row, call) => row.noteId === call.params.id && mayRead(row.noteId, call),
    filters: { isMe: (row, _value, { user }) => row.createdBy === user.id },
    map: asShown,
  })
  api.each('/mobile/forum/forumReplay', ({ id, noteId, reply = '', replyType = '', imageList, attachment }, call) => {
    const { store, user } = call
    if (!mayRead(noteId, call)) refuse('无权回复该讨论')
    // Only what its author has stored himself.
    const images = [imageList ?? []].flat().map(idOf).filter((image) => store.get('image', image)?.createdBy === user.id)
    const voice = store.get('voice', idOf(attachment))
    // `images` is already filtered here: a reply without text or voice that names only pictures of
    // others is refused as empty.
    if (!reply && !images.length && !voice) refuse('消息内容不能为空')
    const row = { id, noteId, reply, replyType, images, ...(voice?.createdBy === user.id && { voice: voice.id }) }
    return asShown(save(row as Row, { kind: 'forumReply' }, call), call)
  })
  api.remove('/mobile/forum/delForumReplyById', { kind: 'forumReply' })

  api.file('POST', '/mobile/forum/fileUpload', async (sent, call) => {
    const { store, request } = call
    // The boundary stands in the request's content type, so that has to go along with the bytes. A
    // body that can't be parsed ends as `undefined` and is refused below like a missing file.
    const form = await new Response(new Uint8Array(sent), { headers: { 'content-type': String(request.headers['content-type']) } }).formData().catch(() => undefined)
    const [file, replyId] = [form?.get('file'), form?.get('replyId')]
    if (!(file instanceof Blob) || !file.size || !replyId) return refuse('没有收到语音文件')
    // The record goes before the file: an id that belongs to a colleague's voice is refused here,
    // before his recording could be overwritten.
    const voice = save({ id: String(replyId) }, { kind: 'voice' }, call)
    store.putFile(fileOf(voice), Buffer.from(await file.arrayBuffer()))
    return beside({ attachment: voiceOf(voice.id, call) })
  })
  api.get('/mobile/forum/voice', (call) => {
    const { store, params, reply } = call
    const said = store.get('forumReply', params.id)
    // `params.id` names the reply, not the recording, so a voice can't be fetched until a reply
    // refers to it.
    const sound = said?.voice && mayRead(said.noteId, call) ? store.getFile(fileOf(store.get('voice', said.voice)!)) : undefined
    if (!sound) {
      reply.code(404)
      return refuse('语音不存在')
    }
    reply.type('audio/mpeg')
    return bare(sound)
  })
}

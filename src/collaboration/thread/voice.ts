import { onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { isPhone, ROOT } from '@/app/config'
import { appFolder, checkAndCreateDir } from '@/platform/files'
import { NotAvailable, phone } from '@/platform/phone'
import { play, type Playing } from '@/platform/player'
import { record, type Recording } from '@/platform/recorder'
import { http, type Envelope } from '@/services/http'
import type { ForumReply } from '../forum/contract'

/** What somebody has said, and its file's name. */
export interface Voice {
  sound: Blob
  name: string
}

export interface VoiceScreen {
  /** The attachment that is being played, or ''. */
  playingId: string
  press(): void
  release(): void
  playVoiceMessage(attachment: ForumReply['attachment']): Promise<void>
}

const NOT_AVAILABLE = '暂不支持该平台语音发送!'
/** Whoever holds the button no longer than so many milliseconds has only touched it. */
const TOUCH = 1000

/** Years count from 1900, months from 0, and nothing is filled up with zeros. */
export const recordingName = (now: Date): string =>
  `${[now.getFullYear() - 1900, now.getMonth(), now.getHours(), now.getMinutes(), now.getSeconds()].join('')}.arm`

/** Records while a button is held, and plays what others have said. `send` gets each recording that counts. */
export function voiceController(screen: VoiceScreen, send: (voice: Voice) => void): void {
  let current: { recording: Recording; since: number; counts: boolean } | undefined
  let playing: Playing | undefined
  /** Counts what was to be played: only one voice speaks at a time. */
  let turn = 0

  const { filesFolder } = phone()
  if (filesFolder) checkAndCreateDir(filesFolder, ROOT.FILE_DIR_NAME).catch((error) => console.info('no folder for recordings:', error))

  screen.press = () => {
    if (!isPhone()) return showAlert(NOT_AVAILABLE)
    if (current) return
    const name = recordingName(new Date())
    const mine = (current = { recording: record(appFolder(ROOT.FILE_DIR_NAME) + name), since: Date.now(), counts: false })
    mine.recording.ended.then(
      (sound) => mine.counts && send({ sound, name }),
      (error) => {
        // Too short a touch has been told already.
        if (mine === current || mine.counts) showAlert(error instanceof NotAvailable ? NOT_AVAILABLE : '录音失败,请重试!')
        if (mine === current) current = undefined
      },
    )
  }
  screen.release = () => {
    if (!current) return
    current.counts = Date.now() - current.since > TOUCH
    if (!current.counts) showAlert('长按时间太短!录音失败!')
    current.recording.stop()
    current = undefined
  }

  screen.playingId = ''
  screen.playVoiceMessage = async (attachment) => {
    const mine = silence()
    try {
      const begun = await play(attachment?.attachmentPath ?? '')
      if (mine !== turn) return begun.stop()
      playing = begun
      screen.playingId = attachment!.id
      await begun.ended
    } catch {
      if (mine === turn) showAlert('播放异常!')
    }
    if (mine === turn) screen.playingId = ''
  }
  /** Ends what is being played or fetched for that. */
  function silence(): number {
    playing?.stop()
    screen.playingId = ''
    return ++turn
  }
  onScopeDispose(() => {
    current?.recording.stop()
    silence()
  })
}

/** Uploads what was said ahead of its reply. */
export async function uploadVoice({ sound, name }: Voice, replyId: string): Promise<ForumReply['attachment']> {
  const form = new FormData()
  form.append('file', new File([sound], name, { type: 'audio/mpeg' }))
  form.append('replyId', replyId)
  try {
    const { success, attachment } = await http.post<never, Envelope & ForumReply>('/mobile/forum/fileUpload', form)
    if (!success || !attachment) throw new Error('refused')
    return attachment
  } catch (failure) {
    showAlert('发送语音信息失败!请重试!')
    throw failure
  }
}

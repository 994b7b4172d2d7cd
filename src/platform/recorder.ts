import { NotAvailable, phone } from './phone'

/** Something that is being recorded. */
export interface Recording {
  stop(): void
  /** What was recorded until then. Rejects with `NotAvailable` where nothing can be, else where it has failed. */
  ended: Promise<Blob>
}

declare module './phone' {
  interface Phone {
    /** Records into the file. */
    record(path: string): Recording
  }
}

/** Begins at once, as far as the microphone is free: a browser may have to ask the user first. */
export function record(path: string): Recording {
  const { record: recordFile } = phone()
  if (recordFile) return recordFile(path)
  const ending = new AbortController()
  return { stop: () => ending.abort(), ended: recordUntil(ending.signal) }
}

async function recordUntil(stop: AbortSignal): Promise<Blob> {
  // Pages that aren't served safely have no microphone.
  if (!navigator.mediaDevices || !globalThis.MediaRecorder) throw new NotAvailable('record')
  const sound = await navigator.mediaDevices.getUserMedia({ audio: true })
  try {
    // The user was asked for so long that he has let go.
    if (stop.aborted) throw new Error('nothing recorded')
    const recorder = new MediaRecorder(sound)
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => parts.push(data)
    const ended = new Promise((resolve, reject) => Object.assign(recorder, { onstop: resolve, onerror: reject }))
    recorder.start()
    stop.addEventListener('abort', () => recorder.state !== 'inactive' && recorder.stop())
    await ended
    return new Blob(parts, { type: recorder.mimeType })
  } finally {
    // The phone shows that the microphone is on until then.
    sound.getTracks().forEach((track) => track.stop())
  }
}

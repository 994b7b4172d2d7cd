import { ROOT } from '@/app/config'
import { format, getSystemDate } from '@/app/helpers'
import { root } from '@/app/state'
import { putObject } from '@/platform/objectStorage'
import { toDataUrl, type Size } from '@/platform/picture'
import { http, within } from '@/services/http'

/** A photo of a record, as the server keeps it. */
export interface ImageRecord {
  id: string
  /** The photo group. */
  module: string
  /** The record that the photo belongs to. */
  parentid: string | undefined
  url: string
  smallurl?: string
  bigurl?: string
  imgdesc?: string
  /** "app": lies in the object storage; "new app": was sent with the record. */
  source?: 'app' | 'new app'
  /** Width times height. */
  attachmentSize?: number
  attachmentName?: string
  storeName: string | undefined
  dataOperationType: 'new' | 'update'
}

/** A photo ready to be sent. */
export interface Outgoing extends Pick<ImageRecord, 'id' | 'module' | 'parentid'> {
  storeName: string | undefined
  jpeg: Blob
  size: Size
  imgdesc?: string | undefined
  /** Its place in the object storage; empty for a photo that is only sent as data. */
  key: string
}

let lastStamp = 0

/** Where a photo lies in the object storage. No two photos of the phone get the same place. */
export function objectKey(group: string): string {
  const now = getSystemDate()
  lastStamp = Math.max(lastStamp + 1, now.getTime())
  const digit = Math.floor(Math.random() * 10)
  return `${ROOT.IMAGE_URL_TYPE}${group}/${format(now, 'yyyyMMdd')}/${root.user.login}${lastStamp}${digit}.jpg`
}

/** Why a photo is not saved, and what the user is told of it. */
export interface Trouble {
  why: 'refused' | 'unanswered' | 'not stored' | 'not sent'
  text: string
}

interface Road {
  send(photo: Outgoing, signal: AbortSignal): Promise<Trouble | undefined>
  /** The trouble after which the other road is tried. */
  otherwise: Trouble['why']
}

/** Into the object storage, and then its place to the server. */
const byStorage: Road = {
  otherwise: 'not stored',
  async send({ jpeg, key, size, ...photo }, signal) {
    const gateway = ROOT.SETTINGS.objectStorage?.url
    if (!gateway || !(await putObject(gateway + key, jpeg, signal))) return { why: 'not stored', text: '系统错误！' }
    const rendition = (width: number) => `${key}?image&action=resize:m_0,w_${width}`
    return post('/mobile/image/insert', signal, {
      ...photo,
      dataOperationType: 'new',
      url: key,
      smallurl: rendition(100),
      bigurl: rendition(300),
      source: 'app',
      attachmentSize: size.width * size.height,
      attachmentName: key.slice(key.lastIndexOf('/') + 1),
    })
  },
}

/** The picture itself to the server. */
const asData: Road = {
  otherwise: 'refused',
  async send({ jpeg, key, size: _size, ...photo }, signal) {
    const source = key ? ({ source: 'new app' } as const) : {}
    const url = await toDataUrl(jpeg).catch(() => undefined)
    // The phone has lost the picture.
    if (!url) return { why: 'not sent', text: '系统错误！' }
    return post('/mobile/image/upsert', signal, { ...photo, ...source, dataOperationType: 'new', url })
  },
}

async function post(path: string, signal: AbortSignal, record: ImageRecord): Promise<Trouble | undefined> {
  const reply = await http.post(path, record, { signal, limit: PATIENCE }).catch(() => undefined)
  if (!reply) return { why: 'unanswered', text: '系统错误！' }
  return reply.success ? undefined : { why: 'refused', text: `保存失败:${reply.message ?? ''}` }
}

/** After this time a road counts as blocked. */
const PATIENCE = 120_000

const sendBy = (road: Road, photo: Outgoing) => within(PATIENCE, (signal) => road.send(photo, signal))

/** Nine photos at once on a weak line would all arrive too late. */
const AT_ONCE = 2
/** Those under way may be stuck: after this time the next photo goes all the same, and those behind it one by one. */
const HOLD_UP = 5000
let travelling = 0
const waiting = new Set<() => void>()

async function inTurn<T>(send: () => Promise<T>): Promise<T> {
  if (travelling < AT_ONCE) travelling++
  else {
    await new Promise<void>((resolve) => {
      const go = () => {
        if (!waiting.delete(go)) return
        travelling++
        resolve()
      }
      waiting.add(go)
      setTimeout(go, HOLD_UP * waiting.size)
    })
  }
  try {
    return await send()
  } finally {
    travelling--
    // Whoever arrives makes room for one, however many others are stuck.
    const [next] = waiting
    next?.()
  }
}

/**
 * Sends a photo by the road of the user's company, and by the other one where that fails. Answers what
 * went wrong. Sending the same photo again is safe: the server knows it by its id.
 */
export const upload = (photo: Outgoing): Promise<Trouble | undefined> =>
  inTurn(async () => {
    const storageFirst = photo.key && root.user.attr1 === 'qingyun'
    const [first, other] = storageFirst ? [byStorage, asData] : [asData, byStorage]
    const trouble = await sendBy(first, photo)
    if (!photo.key || trouble?.why !== first.otherwise) return trouble
    const second = await sendBy(other, photo)
    // The server's reason says more than a storage that did not answer.
    return second?.why === 'not stored' ? trouble : second
  })

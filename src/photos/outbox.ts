import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { on } from '@/app/events'
import { reasonOf } from '@/app/helpers'
import { root } from '@/app/state'
import { indexedStore } from '@/platform/indexedStore'
import { alone, ifAlone } from '@/platform/locks'
import { isStillSignedIn } from '@/services/auth'
import { http, pause, UnsentFailure } from '@/services/http'
import { openLists } from './unsent'
import { upload, type Outgoing, type Trouble } from './upload'

// Photos stay on the phone until the server has them: a page may end at any moment. Without room for them
// they live as long as their page.

export interface KeptPhoto {
  photo: Outgoing
  /** It was sent, and what became of it is not known. */
  mayBeThere: boolean
  owner?: PhotoOwner | undefined
}

/** What stores the record that photos hang on, where the server may not have it yet: whoever took them need not save it himself. */
export interface PhotoOwner {
  path: string
  body: object
}

/** Some 100 MB. */
const MOST = 200
const FULL = `手机上已有${MOST}张照片未上传，新照片上传成功前请不要关闭页面！`
const NO_ROOM = '手机存储空间不足，新照片上传成功前请不要关闭页面！'

const store = indexedStore('unsentPhotos')
const keyOf = (id: string) => [root.user.login, id]
const lockOf = (id: string) => `photo ${id}`

/** Keeps the photo for the user who took it. */
export async function keep(kept: KeptPhoto): Promise<void> {
  const { id } = kept.photo
  try {
    const ids = await keptIds()
    if (ids.length >= MOST && !ids.includes(id)) return showAlert(FULL)
    await store.put(keyOf(id), kept)
  } catch (error) {
    console.info('photo not kept:', reasonOf(error))
    if ((error as DOMException).name === 'QuotaExceededError') showAlert(NO_ROOM)
  }
}

export const forget = (id: string): Promise<void> => store.delete(keyOf(id)).catch(() => undefined)

const keptIds = async (): Promise<string[]> => (await store.keysBelow(root.user.login)).map((key) => (key as string[])[1]!)

/** What the user has taken for the record and the server has not confirmed. */
export async function keptPhotos(module: string, parentid: string): Promise<KeptPhoto[]> {
  const all = await store.getBelow<KeptPhoto>(root.user.login).catch(() => [])
  return all.filter(({ photo }) => photo.module === module && photo.parentid === parentid)
}

const underWay = new Map<string, Promise<Trouble | undefined>>()
export const isUnderWay = (id: string): boolean => underWay.has(id)

function track(id: string, sending: Promise<Trouble | undefined>): Promise<Trouble | undefined> {
  const ended = sending.finally(() => underWay.delete(id))
  underWay.set(id, ended)
  return ended
}

/** Sends the photo and answers what went wrong. Whoever asks while it is under way learns the same. */
export const send = (kept: KeptPhoto): Promise<Trouble | undefined> => {
  const { id } = kept.photo
  return underWay.get(id) ?? track(id, alone(lockOf(id), () => deliver(kept)))
}

/** The server's refusals in this run of the app: asking again is up to the user. */
const refused = new Set<string>()
export const isRefused = (id: string): boolean => refused.has(id)

/** By the photos' parent. */
const owners = new Map<string | undefined, 'stored' | 'unsure'>()
/** Whether the server has the record that these photos hang on, though nobody has saved it. Unsure is what got no answer. */
export const ownerState = (parentid: string): 'stored' | 'unsure' | undefined => owners.get(parentid)

/** A refusal doesn't keep the photo back: on the server it is safe all the same. */
async function storeOwner({ photo: { parentid }, owner }: KeptPhoto): Promise<boolean> {
  if (!owner || owners.get(parentid) === 'stored') return true
  const reply = await http.post(owner.path, owner.body).catch((failure) => {
    if (!(failure instanceof UnsentFailure)) owners.set(parentid, 'unsure')
  })
  if (reply?.success) owners.set(parentid, 'stored')
  return Boolean(reply)
}

async function deliver(kept: KeptPhoto): Promise<Trouble | undefined> {
  const { photo, mayBeThere } = kept
  const isOnline = ROOT.__ONLINE__
  await keep({ ...kept, mayBeThere: mayBeThere || isOnline })
  if (!isOnline || !(await storeOwner(kept))) return { why: 'not sent', text: '系统错误！' }
  const trouble = await upload(photo)
  if (!trouble) await forget(photo.id)
  if (trouble?.why === 'refused') refused.add(photo.id)
  return trouble
}

/** Takes the photo off the phone once it is deleted elsewhere; nobody sends it meanwhile. */
export const discard = (id: string, isDeleted: () => Promise<boolean>): Promise<boolean> =>
  alone(lockOf(id), async () => {
    const deleted = await isDeleted()
    if (deleted) await forget(id)
    return deleted
  })

const isShown = (id: string) => [...openLists.keys()].some(({ picList }) => picList.some((photo) => photo.id === id))

/** After this time a photo counts as stuck, and the next one goes. */
const STUCK = 20_000

/** Sends without a word what waits on the phone, one photo after the other. Open lists see to their own. */
async function sendKept(): Promise<void> {
  if (!isStillSignedIn()) return
  for (const list of openLists.keys()) list.sendAgain()
  for (const id of await keptIds().catch(() => [])) {
    const sending = ifAlone(lockOf(id), async () => {
      const kept = await store.get<KeptPhoto>(keyOf(id))
      if (kept && !isRefused(id) && !isShown(id) && isStillSignedIn()) await track(id, deliver(kept))
    }).catch((error) => console.info('photo not sent:', reasonOf(error)))
    await Promise.race([sending, pause(STUCK)])
  }
}

/** Between two rounds: a bad line is there for the user first of all. */
const REST = 30_000

/** Sends what earlier pages have left, now and whenever the network comes back: a bad line tells of that by its answers alone. */
export function startSending(): void {
  let last = Promise.resolve()
  let rest: Promise<unknown> = last
  const next = () => {
    last = last.then(sendKept)
    rest = last.then(() => pause(REST))
  }
  let isPlanned = false
  addEventListener('online', next)
  on('answered', async () => {
    if (isPlanned) return
    isPlanned = true
    await rest
    isPlanned = false
    next()
  })
  next()
}

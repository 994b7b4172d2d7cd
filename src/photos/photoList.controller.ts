import { markRaw, onScopeDispose, reactive } from 'vue'
import { agreed, openActionSheet, showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import { pickPhotos, takePhoto, type PhotoWishes } from '@/platform/camera'
import { runAction } from '@/services/action'
import { http } from '@/services/http'
import { getId, NoIdError } from '@/services/ids'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { showListImgNew } from './gallery'
import { discard, forget, isRefused, isUnderWay, keep, keptPhotos, send as sendKeeping, type KeptPhoto, type PhotoOwner } from './outbox'
import { openLists } from './unsent'
import { objectKey, type ImageRecord, type Outgoing, type Trouble } from './upload'
import { compress } from './watermark'

declare module '@/app/events' {
  interface AppEvents {
    /**
     * The id of a record that has photos now. With "+S" or "+E" behind it the record has none (left),
     * with "+G" a photo is under way.
     */
    imageSuccessfulSave: string
  }
}

/** What a screen asks of its photo list. Read once, when the list comes up. */
export interface PhotoListOptions {
  /** Id of the record that the photos belong to. */
  parentid?: string | undefined
  /** Given where that record may not be on the server yet. */
  owner?: PhotoOwner | undefined
  /** The photo group. */
  module: string
  /** Name of the store, for the watermark. */
  moulename?: string | undefined
  newpicture?: boolean
  /** Photos can also be picked from the album. */
  multiselect?: boolean
  onlycamera?: boolean
  /** The camera that looks at the user. */
  onlyfront?: boolean
  /** The record is new: there are no photos to load. */
  isnewmode?: boolean
  candelnew?: boolean
  candelold?: boolean
  addcomments?: boolean
  /** Tells the screen through `imageSuccessfulSave` whether the record has photos. */
  knownew?: boolean
  form?: 'pictureList' | 'pictureList2'
}

interface Form {
  adds: boolean
  /** Stamps every photo, and holds the screen while one from the camera travels. */
  stamps: boolean
  /** Tells the screen of uploads that begin and fail, too. */
  reports: boolean
  deleteTitle: string
}

const FORMS = {
  pictureList: { adds: true, stamps: true, reports: false, deleteTitle: '操作提示' },
  /** Sends photos as they were taken while the user goes on. */
  pictureList2: { adds: true, stamps: false, reports: true, deleteTitle: '操作提示' },
  /** On a desktop, whatever the screen asks for: photos come from phones alone. */
  web: { adds: false, stamps: false, reports: false, deleteTitle: '操作警告' },
} satisfies Record<string, Form>

interface Photo {
  /** Tells the photos of the list apart; a photo has no id before it is sent. */
  key: number
  id: string
  bigurl: string
  imgdesc: string
  isnew: boolean
  state: 'saved' | 'sending' | 'failed'
  /** What there is to send. */
  outgoing?: Omit<Outgoing, 'id'>
  /** It was sent, and no answer came. */
  mayBeThere?: boolean
}

export interface PhotoList {
  state: 'loading' | 'failed' | 'shown'
  picList: Photo[]
  canAdd: boolean
  load(): Promise<void>
  /** Tries once more what could not be sent, without a word. */
  sendAgain(): void
  PxagetPhoto(): void
  /** Shows the photo in full; a photo that was not sent is sent again. */
  PxaImgShow(photo: Photo): void
  canDelete(photo: Photo): boolean
  delById(photo: Photo): Promise<void>
  changeEvent(photo: Photo): void
  blurEvent(photo: Photo): Promise<void>
}

const ALBUM_MAX = 9
const ALBUM_WISHES: PhotoWishes = { quality: 50, size: { width: 800, height: 800 } }
const CAMERA_WISHES: PhotoWishes = { quality: 80, size: { width: 800, height: 700 } }
const READ_ONLY = '当前只读状态，不能进行该操作！'

let keys = 0

export function photoListController(screen: PhotoList, options: PhotoListOptions, isReadOnly = () => false): void {
  const { parentid, module, moulename, knownew } = options
  const form: Form = FORMS[ROOT.CLIENT_TYPE === 'web' ? 'web' : (options.form ?? 'pictureList')]
  const changed = new Set<Photo>()

  const hasSaved = () => screen.picList.some(({ state }) => state === 'saved')
  const tell = (sign: '' | '+G' | '+S' | '+E') => {
    if (knownew && parentid && form.adds) emit('imageSuccessfulSave', parentid + sign)
  }
  const tellWhatIsLeft = (trouble?: Trouble) => tell(hasSaved() ? '' : trouble && trouble.why !== 'refused' ? '+E' : '+S')

  const entry = (photo: Partial<Photo>): Photo =>
    reactive({ key: ++keys, id: '', bigurl: '', imgdesc: '', isnew: true, state: 'sending', ...photo } as Photo)
  const append = (photo: Partial<Photo>): Photo => {
    const added = entry(photo)
    screen.picList.push(added)
    return added
  }
  const find = (id: string) => screen.picList.find((photo) => photo.id === id)
  /** Gives the photo its picture, unless the list is gone: nobody would release it then. */
  const show = (photo: Photo, jpeg: Blob) => {
    if (openLists.has(screen)) photo.bigurl = URL.createObjectURL(jpeg)
  }
  const remove = (photo: Photo) => {
    screen.picList = screen.picList.filter(({ key }) => key !== photo.key)
    release(photo)
  }

  const arrived = (photo: Photo) => {
    photo.state = 'saved'
    delete photo.outgoing
  }

  async function load() {
    screen.state = 'loading'
    const query = http.get<ImageRecord[] | null>('/mobile/image/queryByExamplePage', { module, parentid })
    const reply = await query.catch(() => undefined)
    if (!reply?.success) {
      screen.state = 'failed'
      return showAlert(reply ? `加载失败:${reply.message ?? ''}` : '系统错误！')
    }
    const stored = reply.result ?? []
    for (const { id } of stored) {
      const photo = find(id)
      if (photo?.state !== 'failed') continue
      arrived(photo)
      void forget(id)
    }
    const others = stored.filter(({ id }) => !find(id))
    screen.picList.unshift(
      ...others.map(({ id, url, imgdesc }) => entry({ id, bigurl: url, imgdesc: imgdesc ?? '', isnew: false, state: 'saved' })),
    )
    if (hasSaved()) tell('')
    screen.state = 'shown'
  }

  /** Shows what an earlier page could not send. */
  async function loadKept(owner: string) {
    for (const { photo, mayBeThere } of await keptPhotos(module, owner)) {
      const { id, imgdesc = '', ...outgoing } = photo
      const known = find(id)
      // Only the answer got lost.
      if (known?.state === 'saved') void forget(id)
      if (known) continue
      const added = append({ id, imgdesc, state: 'failed', outgoing: markRaw(outgoing), mayBeThere })
      show(added, outgoing.jpeg)
      if (isUnderWay(id)) void send(added, true)
    }
  }

  async function add(picture: Blob, { size: box, quality }: PhotoWishes) {
    const photo = append({})
    const marks = form.stamps ? { waterMark: moulename ?? '', isWaterMark: true } : {}
    try {
      const { jpeg, size } = await compress(picture, { ...marks, ratio: quality / 100, ...(box && { box }) })
      photo.outgoing = markRaw({ module, parentid, storeName: moulename, jpeg, size, key: form.stamps ? objectKey(module) : '' })
      show(photo, jpeg)
    } catch (error) {
      remove(photo)
      return showAlert((error as Error).message)
    }
    await send(photo)
  }

  const toKeep = ({ id, imgdesc, outgoing, mayBeThere = false }: Photo): KeptPhoto => ({
    photo: { ...outgoing!, id, imgdesc: imgdesc || undefined },
    mayBeThere,
    owner: options.owner,
  })

  async function send(photo: Photo, quietly = false) {
    if (!photo.outgoing) return
    photo.state = 'sending'
    try {
      photo.id ||= getId()
    } catch (error) {
      photo.state = 'failed'
      // The user has been told.
      if (error instanceof NoIdError) return
      throw error
    }
    const trouble = await sendKeeping(toKeep(photo))
    if (trouble) {
      photo.state = 'failed'
      photo.mayBeThere ||= trouble.why === 'unanswered'
      if (form.reports) tellWhatIsLeft(trouble)
      if (!quietly) showAlert(trouble.text)
      return
    }
    arrived(photo)
    tell('')
    // A caption written meanwhile had no photo to go to.
    await saveCaption(photo)
  }

  async function fromCamera() {
    const { zipFlag, zipSaveRate } = root.user
    const wishes = form.stamps && zipFlag === 'Y' ? { quality: Number(zipSaveRate) } : CAMERA_WISHES
    const picture = await takePhoto({ ...wishes, front: options.onlyfront })
    if (!picture) return
    if (form.reports) tell('+G')
    if (form.stamps) showWaitModal('请稍等，照片正在上传中...')
    await add(picture, wishes)
    if (form.stamps) hideWaitModal()
  }

  /** Each photo goes its own way: one that is stuck holds up no other. */
  async function fromAlbum() {
    if (!options.multiselect) return
    const pictures = await pickPhotos(ALBUM_MAX, ALBUM_WISHES)
    await Promise.all(pictures.map((picture) => add(picture, ALBUM_WISHES)))
  }

  async function saveCaption(photo: Photo) {
    if (!changed.has(photo) || isReadOnly()) return
    if (photo.state === 'failed' && photo.id) return keep(toKeep(photo))
    if (photo.state !== 'saved') return
    const { id, imgdesc } = photo
    const saving = http.post('/mobile/image/upsert', { dataOperationType: 'update', id, imgdesc })
    const reply = await saving.catch(() => undefined)
    if (!reply?.success) return showAlert(reply ? `保存失败:${reply.message ?? ''}` : '系统错误！')
    if (photo.imgdesc === imgdesc) changed.delete(photo)
  }

  /** True once the server doesn't have the photo, or never had it. */
  async function isDeleted({ id, state, mayBeThere }: Photo): Promise<boolean> {
    const action = { path: '/mobile/image/deleteById', body: { id }, done: '已删除.', refused: '删除失败：', failed: '系统错误!' }
    if (state === 'saved' || mayBeThere) return Boolean(await runAction({ method: 'GET', ...action }))
    showAlert(action.done)
    return true
  }

  /** The photo that the user is about to delete. */
  let leaving: Photo | undefined

  Object.assign(screen, {
    state: 'shown',
    picList: [],
    canAdd: form.adds && Boolean(options.newpicture),
    load,
    sendAgain() {
      for (const photo of screen.picList) if (photo.state === 'failed' && photo.id && !isRefused(photo.id) && photo !== leaving) void send(photo, true)
    },
    PxagetPhoto() {
      if (isReadOnly()) return showAlert(READ_ONLY)
      const ways = options.onlycamera ? ['拍照'] : ['拍照', '从相册获取']
      openActionSheet('请选择获取图片的方式!', ways, (index) => void [fromCamera, fromAlbum][index]?.())
    },
    PxaImgShow(photo) {
      if (photo.state === 'failed') return void send(photo)
      const shown = screen.picList.filter(({ bigurl }) => bigurl)
      const at = shown.findIndex(({ key }) => key === photo.key)
      if (at >= 0) showListImgNew(shown, at, 'bigurl')
    },
    canDelete: ({ state, isnew }) => state === 'failed' || (state === 'saved' && Boolean(isnew ? options.candelnew : options.candelold)),
    async delById(photo) {
      if (isReadOnly()) return showAlert(READ_ONLY)
      leaving = photo
      if ((await agreed('是否确定删除该图片？', form.deleteTitle)) && (await discard(photo.id, () => isDeleted(photo)))) {
        remove(photo)
        if (!hasSaved()) tellWhatIsLeft()
      }
      leaving = undefined
    },
    changeEvent: (photo) => void changed.add(photo),
    blurEvent: saveCaption,
  } satisfies PhotoList)

  openLists.set(screen, parentid)
  onScopeDispose(() => {
    openLists.delete(screen)
    screen.picList.forEach(release)
  })
  if (!parentid) return
  void loadKept(parentid)
  if (!options.isnewmode) void load()
}

/** Gives back the memory of a photo that was taken here. */
function release({ bigurl }: Photo): void {
  if (bigurl.startsWith('blob:')) URL.revokeObjectURL(bigurl)
}

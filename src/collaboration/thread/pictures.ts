import { showAlert } from '@/app/alert'
import { pickPhotos, takePhoto, type PhotoWishes } from '@/platform/camera'
import { toDataUrl } from '@/platform/picture'
import { compress } from '@/photos/watermark'
import { http, type HttpFailure } from '@/services/http'
import { getId } from '@/services/ids'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'

export interface Picture {
  id: string
  /** The picture itself, as a data address. */
  url: string
}

const SOURCES = {
  album: { quality: 50, size: { width: 800, height: 800 }, take: (wishes: PhotoWishes) => pickPhotos(10, wishes) },
  camera: { quality: 80, size: { width: 800, height: 700 }, take: async (wishes: PhotoWishes) => [await takePhoto(wishes)].filter((photo) => photo !== undefined) },
}

/** Pictures in the order in which they were chosen; none where the user gave up, or where one can't be read. */
export async function choosePictures(source: keyof typeof SOURCES): Promise<Picture[]> {
  const { take, quality, size: box } = SOURCES[source]
  try {
    const pictures: Picture[] = []
    const photos = await take({ quality, size: box })
    showWaitModal()
    for (const photo of photos) {
      const { jpeg } = await compress(photo, { box, ratio: quality / 100 })
      pictures.push({ id: getId(), url: await toDataUrl(jpeg) })
    }
    return pictures
  } catch (error) {
    console.info('no picture:', error)
    showAlert('保存失败:图片无法读取')
    return []
  } finally {
    hideWaitModal()
  }
}

/** Stores the pictures of a reply ahead of it, and adds them to what is `stored`. Tried again, it goes on with the one that failed. */
export async function storePictures(pictures: readonly Picture[], stored: Picture[]): Promise<void> {
  showWaitModal()
  try {
    for (const picture of pictures.slice(stored.length)) {
      const row = { ...picture, module: 'forum', parentid: '', dataOperationType: 'new' }
      const reply = await http.post<Picture>('/mobile/image/upsert', row)
      if (!reply.success) throw new Error(`保存失败:${reply.message ?? ''}`)
      stored.push(reply.result)
    }
  } catch (failure) {
    showAlert((failure as HttpFailure).request ? '系统错误！' : (failure as Error).message)
    throw failure
  } finally {
    hideWaitModal()
  }
}

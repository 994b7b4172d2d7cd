import { openActionSheet } from '@/app/alert'
import { emit } from '@/app/events'
import { pickPhotos, takePhoto } from '@/platform/camera'
import { toDataUrl } from '@/platform/picture'
import { compress } from './watermark'

declare module '@/app/events' {
  interface AppEvents {
    /** The photo that a screen asked for by `getPhoto`, as a data address. */
    oneImagePickServiceBack: string
  }
}

const BOX = { width: 800, height: 700 }

/** Offers camera and album, and hands on the photo, if there is one. */
export function choosePhoto(title: string, use: (photo: Blob) => unknown, edit = false): void {
  openActionSheet(title, ['拍照', '从相册获取'], async (index) => {
    if (index > 1) return
    const wishes = { quality: 80, size: BOX, edit }
    try {
      const photo = index === 0 ? await takePhoto(wishes) : (await pickPhotos(1, wishes))[0]
      if (photo) await use((await compress(photo, { box: BOX, ratio: 0.8 })).jpeg)
    } catch (error) {
      console.info('no photo:', error)
    }
  })
}

/** Asks for one photo; it arrives as `oneImagePickServiceBack`. */
export const getPhoto = (): void =>
  choosePhoto('请选择获取图片的方式!', async (photo) => emit('oneImagePickServiceBack', await toDataUrl(photo)))

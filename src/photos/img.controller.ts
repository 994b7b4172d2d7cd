import { showAlert } from '@/app/alert'
import { reasonOf } from '@/app/helpers'
import { later, root } from '@/app/state'
import { saveToAlbum } from '@/platform/album'

interface ImageViewer {
  images: string[]
  /** The image on show. */
  current: number
  tap(): void
  save(): Promise<void>
}

const DOUBLE_TAP = 500

export function imgShowController(screen: ImageViewer): void {
  const navigator = root.imgShowNavigator
  let keepOpen: (() => void) | undefined
  Object.assign(screen, {
    images: root.imgShowList,
    current: root.imgShowList.length > 1 ? (root.imgShowCurrentNum ?? 0) : 0,
    /** A tap closes the viewer, unless it was the first of two: those are meant for the picture. */
    tap() {
      if (keepOpen) {
        keepOpen()
        keepOpen = undefined
      } else keepOpen = later(() => navigator.popPage(), DOUBLE_TAP)
    },
    async save() {
      try {
        await saveToAlbum(screen.images[screen.current]!)
        showAlert('已保存至本地相册')
      } catch (error) {
        showAlert(`保存失败:${reasonOf(error)}`)
      }
    },
  } satisfies ImageViewer)
}

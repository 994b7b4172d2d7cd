import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { homepageNavigator } from '@/navigation/container'

declare module '@/app/state' {
  interface Shared {
    /** What the image viewer shows, where it begins, and the stack it lies on. */
    imgShowList: string[]
    imgShowCurrentNum: number
    imgShowNavigator: PageStack
  }
}

/** Shows the images full screen on the given stack, beginning with one of them. */
function showListImg(imgShowList: string[], currentNum: number, navigator: PageStack): void {
  Object.assign(root, { imgShowList, imgShowCurrentNum: currentNum, imgShowNavigator: navigator })
  navigator.pushPage('html/common/img')
}

export const showIshowImgmg = (input: string, navigator: PageStack): void => showListImg([input], 0, navigator)

/** Shows the images of records, whose address lies in the field `urlkey`, above everything else. */
export function showListImgNew<K extends string>(list: readonly { [key in K]?: string }[], currentNum: number, urlkey: K): void {
  showListImg(list.map((record) => record[urlkey] ?? ''), currentNum, homepageNavigator)
}

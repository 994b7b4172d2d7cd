import { phone } from './phone'
import type { Size } from './picture'

/** What the phone's shell is to make of a photo. A browser hands over what was stored, whatever its size. */
export interface PhotoWishes {
  /** JPEG quality in percent. */
  quality: number
  /** The box that the photo is to fit into; without it the photo comes in full size. */
  size?: Size
  /** The user may crop the photo first. */
  edit?: boolean
  /** From the camera that looks at the user. */
  front?: boolean | undefined
}

declare module './phone' {
  interface Phone {
    /** Takes one photo and leaves a copy in the album. */
    takePhoto(wishes: PhotoWishes): Promise<Blob | undefined>
    pickPhotos(max: number, wishes: PhotoWishes): Promise<Blob[]>
  }
}

/** One photo from the camera; nothing when the user gave up. */
export async function takePhoto(wishes: PhotoWishes): Promise<Blob | undefined> {
  const take = phone().takePhoto
  if (take) return take(wishes)
  const [file] = await chooseFiles({ capture: wishes.front ? 'user' : 'environment' })
  return file
}

/** Photos from the album, in the order in which they are chosen. */
export async function pickPhotos(max: number, wishes: PhotoWishes): Promise<Blob[]> {
  const pick = phone().pickPhotos
  if (pick) return pick(max, wishes)
  const files = await chooseFiles({ multiple: max > 1 })
  return files.slice(0, max)
}

function chooseFiles(how: { capture?: string; multiple?: boolean }): Promise<File[]> {
  return new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', hidden: true, ...how })
    const answer = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', answer)
    input.addEventListener('cancel', answer)
    // Some web views forget an input that is not part of the page.
    document.body.append(input)
    input.click()
  })
}

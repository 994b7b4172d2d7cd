import { phone } from './phone'
import { fitWithin, redraw, type Size } from './picture'

export interface PhotoWishes {
  /** JPEG quality in percent. */
  quality: number
  /** The box that the photo is to fit into; without it the photo comes in full size. */
  size?: Size
  /** The user may crop the photo first. */
  edit?: boolean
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
  const [file] = await chooseFiles({ capture: 'environment' })
  return file && prepared(file, wishes)
}

/** Photos from the album, in the order in which they are chosen. */
export async function pickPhotos(max: number, wishes: PhotoWishes): Promise<Blob[]> {
  const pick = phone().pickPhotos
  if (pick) return pick(max, wishes)
  const files = await chooseFiles({ multiple: max > 1 })
  return Promise.all(files.slice(0, max).map((file) => prepared(file, wishes)))
}

/** A browser hands over what the camera has stored, whatever its size. */
async function prepared(file: Blob, { size, quality }: PhotoWishes): Promise<Blob> {
  if (!size) return file
  const drawing = { quality: quality / 100, size: (natural: Size) => fitWithin(natural, size) }
  // Whoever uses the photo will find out that it can't be read, and say so.
  return redraw(file, drawing).then(({ jpeg }) => jpeg, () => file)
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

export interface Size {
  width: number
  height: number
}

/** The size of a picture that keeps its proportions and fits into the box; it never grows. */
export function fitWithin({ width, height }: Size, box: Size): Size {
  const scale = Math.min(1, box.width / width, box.height / height)
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

export interface Drawn {
  jpeg: Blob
  size: Size
}

interface Drawing {
  size(natural: Size): Size
  /** Between 0 and 1. */
  quality: number
  /** Draws over the picture. */
  over?(surface: CanvasRenderingContext2D, size: Size): void
}

let last: Promise<unknown> = Promise.resolve()

/**
 * Draws the picture anew as a JPEG. One picture at a time: a camera photo takes some 50 MB while it is
 * decoded, and a cheap phone has no room for nine of them.
 */
export function redraw(picture: Blob, drawing: Drawing): Promise<Drawn> {
  const turn = last.then(() => redrawNow(picture, drawing))
  last = turn.catch(() => undefined)
  return turn
}

async function redrawNow(picture: Blob, { size: sizeOf, quality, over }: Drawing): Promise<Drawn> {
  const { source, natural, release } = await decode(picture)
  const canvas = document.createElement('canvas')
  try {
    const size = sizeOf(natural)
    const { width, height } = Object.assign(canvas, size)
    const surface = canvas.getContext('2d')
    if (!surface) throw new Error('no drawing surface')
    surface.fillStyle = '#fff'
    surface.fillRect(0, 0, width, height)
    surface.imageSmoothingQuality = 'high'
    surface.drawImage(source, 0, 0, width, height)
    over?.(surface, size)
    const jpeg = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
    if (!jpeg) throw new Error('not encoded')
    return { jpeg, size }
  } finally {
    release()
    canvas.width = canvas.height = 0
  }
}

interface Decoded {
  source: CanvasImageSource
  natural: Size
  release(): void
}

async function decode(picture: Blob): Promise<Decoded> {
  const bitmap = await globalThis.createImageBitmap?.(picture).catch(() => undefined)
  if (bitmap) return { source: bitmap, natural: bitmap, release: () => bitmap.close() }
  const image = new Image()
  const url = URL.createObjectURL(picture)
  try {
    image.src = url
    await image.decode()
  } catch (error) {
    URL.revokeObjectURL(url)
    throw error
  }
  const natural = { width: image.naturalWidth, height: image.naturalHeight }
  return { source: image, natural, release: () => URL.revokeObjectURL(url) }
}

export function toDataUrl(data: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(data)
  })
}

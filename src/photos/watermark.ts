import { format, getSystemDate, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { fitWithin, redraw, type Drawn, type Size } from '@/platform/picture'

interface Marks {
  /** Per cent by which both sides shrink; without it the photo is fitted into the box. */
  compressRate?: number
  box?: Size
  /** Mostly the name of the store. */
  waterMark?: string
  /** Also stamps the user's name and the server's time. */
  isWaterMark?: boolean
  /** JPEG quality, between 0 and 1. */
  ratio?: number
}

const BOX = { width: 1500, height: 1500 }

export function targetSize(natural: Size, { compressRate, box = BOX }: Marks): Size {
  if (!compressRate) return fitWithin(natural, box)
  const shrunk = (length: number) => Math.round((length * (100 - compressRate)) / 100)
  return { width: shrunk(natural.width), height: shrunk(natural.height) }
}

interface Line {
  text: string
  x: number
  /** The baseline. */
  y: number
  fontSize: number
}

export function markLines({ width, height }: Size, { waterMark, isWaterMark }: Marks, name: string, time: Date): Line[] {
  const lines: [text: string, part: number][] = []
  if (!isEmpty(waterMark)) lines.push([waterMark!, 25])
  if (isWaterMark) lines.push([name, 20], [format(time, 'yyyy/MM/dd hh:mm:ss'), 20])
  return lines.map(([text, part], i) => ({ text, x: width / 100, y: ((i + 1) * height) / 15, fontSize: width / part }))
}

/** Fits the photo and stamps it with the place, the user and the time, as proof of the visit. */
export async function compress(photo: Blob, marks: Marks): Promise<Drawn> {
  try {
    return await redraw(photo, {
      quality: marks.ratio || 0.92,
      size: (natural) => targetSize(natural, marks),
      over(surface, size) {
        surface.fillStyle = '#fff'
        for (const { text, x, y, fontSize } of markLines(size, marks, root.user.name, getSystemDate())) {
          surface.font = `${fontSize}px 微软雅黑, sans-serif`
          surface.fillText(text, x, y)
        }
      },
    })
  } catch {
    throw new Error('添加水印失败！')
  }
}

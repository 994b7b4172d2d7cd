import { homepageNavigator } from '@/navigation/container'
import { http } from '@/services/http'
import { showIshowImgmg } from './gallery'
import type { ImageRecord } from './upload'

/** Shows the tapped image alone; the viewer can also save it. */
export function showOneBigImg({ target }: Event): void {
  if (target instanceof HTMLImageElement) showIshowImgmg(target.src, homepageNavigator)
}

/** The photos of a record; it rejects with what the user can be told. */
export async function getPicNum(module: string, ParentId: string): Promise<ImageRecord[]> {
  const query = http.get<ImageRecord[]>('/mobile/image/queryByExamplePage', { module, parentid: ParentId })
  const reply = await query.catch(() => {
    throw new Error('系统错误！')
  })
  if (!reply.success) throw new Error(`请求失败:${reply.message ?? ''}`)
  return reply.result
}

const SIDE = 800

/** Stamps a picture in red, stretched to a square; answers it as a PNG data address. */
export async function add(imgurl: string, storeName: string, name: string, time: string): Promise<string> {
  try {
    const image = new Image()
    image.crossOrigin = 'anonymous'
    image.src = imgurl
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE })
    const surface = canvas.getContext('2d')!
    surface.drawImage(image, 0, 0, SIDE, SIDE)
    Object.assign(surface, { fillStyle: 'red', font: '24px 微软雅黑' })
    ;[storeName, name, time].forEach((text, i) => surface.fillText(text, 10, 50 * (i + 1)))
    return canvas.toDataURL()
  } catch {
    throw new Error('添加水印失败！')
  }
}

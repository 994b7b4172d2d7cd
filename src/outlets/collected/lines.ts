import type { Line } from '@/components/rowLines'
import { unitText } from '@/goods/lines'
import { getlov } from '@/services/lov'
import { productName, type CollectInfo, type Place } from './info'

/** Zero is a figure too. */
const has = (value: unknown): boolean => value != null && value !== ''

/** A figure with its label; nothing where there is none. */
export const labelled = (label: string, value: unknown): string => (has(value) ? `${label}${String(value)}` : '')
export const counted = (count: unknown, unit: unknown): string => (has(count) ? `${String(count)}${unitText(unit)}` : '')

/** Who collected it, and when. */
export type Noted = Pick<CollectInfo, 'collectPostnName' | 'collectDate'>
export const noted = ({ collectPostnName, collectDate = '' }: Noted): Line => ({ text: collectPostnName, end: [collectDate] })

/** Blue once there are photos. */
const camera = ({ imgFlag }: CollectInfo) => (
  imgFlag === 'Y' ? ({ icon: 'camera', iconLabel: '有照片', tone: 'main' } as const) : ({ icon: 'camera', tone: 'faint' } as const)
)

/** The rows of what was collected, wherever they are listed. */
export const lines = {
  competing: (row: CollectInfo): Line[] => [
    {
      text: [getlov(row.brand, 'QZ_VIS_PET'), getlov(row.series, 'QZ_VIS_PET_SET')].filter(Boolean).join(' '),
      ...camera(row),
      tags: [getlov(row.category, 'QZ_VIS_PRO_PET')],
    },
    { text: row.sequences },
    { text: getlov(row.deviceType, 'QZ_VIS_SALE_TPYE') },
    { text: row.remark, cut: true },
    noted(row),
  ],
  shelfShare: (row: CollectInfo, place?: Place): Line[] => [
    { text: getlov(row.series, 'QZ_VIS_SOS_SET'), ...camera(row), tags: [getlov(row.category, 'QZ_VIS_SOS_TYPE')] },
    { text: productName(row, place) },
    { text: labelled('Corvel节数：', row.pitchNum), end: [labelled('总节数：', row.totalPitchNum)] },
    { text: labelled('长度(m)/面积(m²)：', row.sizes) },
    { text: labelled('总长度(m)/总面积(m²)：', row.totalSize) },
    { text: labelled('长度/面积占比：', row.percent) },
    noted(row),
  ],
  paving: (row: CollectInfo, place?: Place): Line[] => [
    { text: row.prodCode, ...camera(row) },
    { text: productName(row, place), name: true },
    { text: labelled('长度(m)/面积(m²)：', row.sizes), end: [counted(row.counts, row.bigUnitName)] },
    { text: labelled('层数：', row.pliesNum), end: [counted(row.length, row.smallUnitName)] },
    noted(row),
  ],
  device: (row: CollectInfo): Line[] => [
    { text: getlov(row.deviceType, 'QZ_DEVICE_TYPE'), ...(row.imgFlag && camera(row)), tags: [{ Y: '有效', N: '无效' }[row.existsFlag ?? '']] },
    { text: has(row.counts) ? `${row.counts}个` : '', end: [labelled('长度（m） ', row.length)] },
    noted(row),
  ],
}

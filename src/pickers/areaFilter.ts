import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { lovPick } from './lovPick'

/** The levels of the address filter. A level is chosen among the places of the one above it. */
export const AREAS = [
  { level: 'province', above: 'country', places: 'lov_Province', title: '省/直辖市', open: '选择省', missing: '请选择国家' },
  { level: 'city', above: 'province', places: 'lov_City', title: '市', open: '选择市', missing: '请选择省' },
  { level: 'district', above: 'city', places: 'lov_County', title: '区', open: '选择区', missing: '请选择市' },
] as const

/** A list that can be narrowed to a province, city or district. */
export interface AreaFilter {
  /** The stack that the places are offered on. */
  currentNavigator: PageStack
  dotAddressInfo: AreaNames
  chooseArea(area: AreaLevel): void
}

export type AreaLevel = (typeof AREAS)[number]
type Area = Record<'province' | 'city' | 'district', string>
type AreaNames = Area & { country: string }

/** Offers the places of a level, and writes the chosen one into the area. */
export function chooseArea({ level, above, places, title, missing }: AreaLevel, area: AreaNames, stack: PageStack): void {
  if (isEmpty(area[above])) return showAlert(missing)
  void lovPick('address', stack, () => root[places], title, area, level, area[above])
}

/** Each place lies in the one above it: a changed level empties those below, at once, so that they can be set right after it. */
export function emptyBelow(area: Partial<Area> & { country?: string }): void {
  const sync = { flush: 'sync' } as const
  watch(() => area.country, () => Object.assign(area, { province: '', city: '', district: '' }), sync)
  watch(() => area.province, () => Object.assign(area, { city: '', district: '' }), sync)
  watch(() => area.city, () => (area.district = ''), sync)
}

/** Calls `load` once for every choice. */
export function filterByArea(screen: AreaFilter, load: (area: Area) => void): void {
  screen.dotAddressInfo = { country: '中国', province: '', city: '', district: '' }
  const area = screen.dotAddressInfo
  screen.chooseArea = (level) => chooseArea(level, area, screen.currentNavigator)
  emptyBelow(area)
  watch([() => area.province, () => area.city, () => area.district], ([province, city, district]) => load({ province, city, district }))
}

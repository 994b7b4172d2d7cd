import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import type { PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import { closeToolbarPopovers } from '@/navigation/header'
import { ask } from '@/platform/dialogs'
import { readJson, setItem } from '@/platform/storage'
import { queryLocationByPosition, type Position } from '@/services/position'
import type { AddressQuestion } from './lovPick'
import { takeLaunch } from './protocol'

export interface Area {
  province: string
  city: string
  county: string
}
export type Level = keyof Area

declare module '@/app/events' {
  interface AppEvents {
    /** The user narrowed a list to an area; what he left open is empty. */
    executeAddrFilter: Area
  }
}
declare module '@/app/state' {
  interface Shared {
    /** The stack on which the list toolbars open their pages. */
    curFilterNavigtor: PageStack
  }
}

export const OPEN = '未选择'
const KEY = 'Quor_LastSelectArea_json_string'

const readRecent = () => readJson<Area[]>(KEY, Array.isArray) ?? []

/** Four areas are kept. One that is among the first three keeps its place. */
export function keepRecent(recent: Area[], { province, city, county }: Area): Area[] {
  const kept = recent.slice(0, 3)
  if (kept.some((area) => area.province === province && area.city === city && area.county === county)) return kept
  const list = [{ province, city, county }, ...kept]
  setItem(KEY, JSON.stringify(list))
  return list
}

export const LEVELS: { level: Level; title: string }[] = [
  { level: 'province', title: '省份' },
  { level: 'city', title: '城市' },
  { level: 'county', title: '区县' },
]

const below = (places: typeof root.lov_City, above: string) => places.filter(({ p }) => p === above).map(({ n }) => n)

/** The places to choose from at a level, given what is chosen above it. */
export function placesOf(level: Level, { province, city }: Area): string[] {
  if (level === 'province') return root.lov_Province.map(({ n }) => n)
  return level === 'city' ? below(root.lov_City, province) : below(root.lov_County, city)
}

export const areaText = ({ province, city, county }: Area): string =>
  [province, city, county].filter((name) => name && name !== OPEN).join('/')

export interface AreaScreen {
  selectData: Area
  recent: Area[]
  choose(level: Level, name: string): void
  chooseRecent(area: Area): void
  back(): void
}

export interface AddressPick extends AreaScreen {
  /** The sections that are unfolded. */
  unfolded: Record<Level, boolean>
  currentData: Position | undefined
  choosePosition(): Promise<void>
  pxaTabSecondPageFlag?: boolean
}

/** Chooses province, city and county, and writes them into the caller's record. */
export function lovPickOneController(screen: AddressPick & PageData<AddressQuestion>): void {
  const { fields } = screen.pageData
  const record = screen.pageData.record as Record<string, unknown>
  const { close } = takeLaunch()
  screen.selectData = { province: OPEN, city: OPEN, county: OPEN }
  screen.recent = readRecent()
  screen.unfolded = { province: true, city: true, county: true }
  screen.currentData = undefined
  screen.back = close
  void queryLocationByPosition().then((outcome) => {
    if (outcome.state === 'found' && outcome.position.province) screen.currentData = outcome.position
  })

  const write = (...names: string[]) => {
    if (fields.length >= 3) names.forEach((name, i) => fields[i] && (record[fields[i]] = name))
  }
  const confirm = ({ province, city, county }: Area) => {
    write(province, city, county, '')
    close()
  }
  const unfold = (level: Level) => {
    screen.unfolded = { province: false, city: false, county: false, [level]: true }
  }

  screen.choose = (level, name) => {
    const area = screen.selectData
    if (level === 'province') {
      screen.selectData = { province: name, city: OPEN, county: OPEN }
      unfold('city')
      const cities = placesOf('city', screen.selectData)
      if (cities.length === 1) screen.choose('city', cities[0]!)
    } else if (level === 'city') {
      screen.selectData = { ...area, city: name, county: OPEN }
      unfold('county')
    } else {
      screen.selectData = { ...area, county: name }
      screen.recent = keepRecent(screen.recent, screen.selectData)
      confirm(screen.selectData)
    }
  }
  screen.chooseRecent = confirm

  screen.choosePosition = async () => {
    if (!screen.currentData) return
    const { province, city, district, street, pois } = screen.currentData
    write(province, city, district)
    if (!fields[3]) return showAlert('缺少必须的参数！')
    write(province, city, district, street)
    const places = [street, ...pois.map(({ addr }) => addr)]
    const chosen = await ask({ kind: 'sheet', title: '请选择具体地址!', buttons: [...places, '取消'] })
    write(province, city, district, places[chosen] ?? '')
    close()
  }
}

export interface AddressFilter extends AreaScreen {
  /** Something is chosen. */
  filterConfirmFlag: boolean
  /** The level whose places the popover offers. */
  offered: Level
  confirm(): void
}

/** Chooses the area to which a list is narrowed. */
export function addressFilterController(screen: AddressFilter, hidePopover: () => void): void {
  const stack = root.curFilterNavigtor
  screen.selectData = { province: OPEN, city: OPEN, county: OPEN }
  screen.recent = readRecent()
  screen.filterConfirmFlag = false
  screen.offered = 'province'
  screen.back = () => stack.popPage()

  screen.choose = (level, name) => {
    screen.filterConfirmFlag = true
    if (level === 'province') {
      screen.selectData = { province: name, city: '', county: '' }
      screen.offered = 'city'
      const cities = placesOf('city', screen.selectData)
      if (cities.length === 1) screen.choose('city', cities[0]!)
    } else if (level === 'city') {
      screen.selectData = { ...screen.selectData, city: name, county: '' }
      screen.offered = 'county'
    } else {
      screen.selectData = { ...screen.selectData, county: name }
      screen.recent = keepRecent(screen.recent, screen.selectData)
      hidePopover()
    }
  }
  screen.chooseRecent = (area) => {
    screen.selectData = { ...area }
    screen.filterConfirmFlag = true
  }
  screen.confirm = () => {
    if (!screen.filterConfirmFlag) return showAlert('请选择地址!')
    emit('executeAddrFilter', { ...screen.selectData })
    closeToolbarPopovers()
    stack.popPage()
  }
}

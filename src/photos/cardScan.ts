import { showAlert } from '@/app/alert'
import { isPhone, ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import type { PageStack } from '@/app/stack'
import { toDataUrl } from '@/platform/picture'
import { within, withParams } from '@/services/http'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { choosePhoto } from './onePhoto'

/** A business card, as it was read off its photo. */
export interface Card {
  /** The photo, as a data address. */
  image: string
  lastName: string
  firstName: string
  companys: { company: string; jobtitle: string }[]
  phones: { itemInfo: string; itemLabel: 'CELL' | 'WORK' }[]
  emails: { itemInfo: string }[]
  addresses: { street: string }[]
  url: { itemInfo: string }[]
}

/** What the card page shows: a fresh scan, or a stored card with what was done with it. */
export interface CardResult {
  list: Card
  id?: string
  isAddressBook?: string
  isContact?: string
  isAccount?: string
}

declare module '@/app/state' {
  interface Shared {
    /** "reScan" while the card page asks for another photo of the card. */
    reScan: 'reScan' | ''
    cardScanNavigator: PageStack
    cardScanFrom: 'home' | 'contact'
    /** Runs after the card has been saved. */
    cardScanCallback: (() => void) | undefined
    /** The customer whom a new contact from the card belongs to. */
    cardScanAccountId: string | undefined
    cardScanType: 'bank' | undefined
    cardScanBackResult: CardResult | undefined
  }
}

declare module '@/app/events' {
  interface AppEvents {
    cardResultReScan: CardResult
  }
}

interface CardScan {
  /** The stack that the card page comes up on. */
  navigator: PageStack
  from: 'home' | 'contact'
  callback?: () => void
  id?: string
  type?: 'bank'
}

/** Reads a business card off a photo and opens its page. "reScan" is for that page: it gets the card as an event. */
export function getPhoto(scan: CardScan | 'reScan'): void {
  if (!isPhone()) return showAlert('只有app支持此功能，请下载app使用！')
  root.reScan = scan === 'reScan' ? scan : ''
  if (scan !== 'reScan') {
    Object.assign(root, {
      cardScanNavigator: scan.navigator,
      cardScanFrom: scan.from,
      cardScanCallback: scan.callback,
      cardScanAccountId: scan.id,
      cardScanType: scan.type,
    })
  }
  choosePhoto('请选择获取名片的方式!', dealData, true)
}

async function dealData(photo: Blob): Promise<void> {
  showWaitModal()
  try {
    deliver({ list: readCard(await recognise(photo), await toDataUrl(photo)) })
  } catch (error) {
    showAlert((error as Error).message)
  } finally {
    hideWaitModal()
  }
}

function deliver(result: CardResult): void {
  if (root.reScan) return emit('cardResultReScan', result)
  root.cardScanBackResult = result
  root.cardScanNavigator.pushPage('html/common/card.result')
}

/** As long as the wait mask holds the screen: a card that came later would open its page over another. */
const PATIENCE = 60_000

/** The address holds the account of the service: it must appear in no message and no log. */
async function recognise(photo: Blob): Promise<Recognised> {
  const service = ROOT.SETTINGS.cardScan
  if (!service) throw new Error('解析失败:没有设置名片识别服务')
  const { url, PIN, user, pass } = service
  const form = new FormData()
  form.append('file', new Blob([photo], { type: 'image/jpg' }), 'card.jpg')
  const address = withParams(`${url}/BCRService/BCR_VCF2`, { PIN, user, pass, lang: 7, json: 1, size: 2000 })
  const reply = await within(PATIENCE, (signal) => fetch(address, { method: 'POST', body: form, signal })).catch(() => undefined)
  if (!reply?.ok) throw new Error(`解析错误: Code = ${reply?.status ?? 0}`)
  try {
    return (await reply.json()) as Recognised
  } catch {
    throw new Error('全能王名片数据返回异常.')
  }
}

type Items<T> = { item: T }[]

/** The service's answer; what it did not find is missing. */
interface Recognised {
  formatted_name?: Items<string>
  organization?: Items<{ name: string }>
  title?: Items<string>
  telephone?: Items<{ number: string; type?: string[] }>
  email?: Items<string>
  label?: Items<{ address: string }>
  url?: Items<string>
}

export function readCard(found: Recognised, image: string): Card {
  const { formatted_name, organization = [], title = [], telephone = [], email = [], label = [], url = [] } = found
  return {
    image,
    lastName: formatted_name?.[0]?.item ?? '',
    firstName: '',
    companys: organization.map(({ item }, i) => ({ company: item.name, jobtitle: title[i]?.item ?? '(null)' })),
    phones: telephone.map(({ item }) => ({ itemInfo: item.number, itemLabel: item.type?.[0] === 'cellular' ? 'CELL' : 'WORK' })),
    emails: email.map(({ item }) => ({ itemInfo: item })),
    addresses: label.map(({ item }) => ({ street: item.address })),
    url: url.map(({ item }) => ({ itemInfo: item })),
  }
}

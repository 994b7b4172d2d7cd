import { getCredential } from '@/platform/credentials'
import { getItem, readJson, setItem } from '@/platform/storage'

type ClientType = 'weixin' | 'iphone' | 'ipad' | 'android' | 'web'

export interface ServerEntry {
  name: string
  val: string
}

/** The page's configuration: filled by `configure` before anything else of the app runs. */
export const ROOT = {
  /** Whole seconds after which the wait mask hides itself although its request still runs. */
  EXECUTE_WAIT_MAX_TIME: 60,
  /** Whole seconds after which the wait mask of a list query offers to cancel it. */
  EXECUTE_CAN_CANCEL: 15,
  /** Prefix of every own endpoint. */
  __URL__: '',
  __ONLINE__: true,
  DOWNLOAD_URL: '',
  VERSION: '',
  MINI_VERSION: '',
  IP: '',
  INDEX_PAGE: 'html/main/main.html',
  SHOW_INDEX_NOTICE: false,
  CLIENT_TYPE: 'web' as ClientType,
  SHARE_URL: '',
  SHARE_LOGO: '',
  WX_OG_ID: '',
  APP_ID: '',
  APP_ID2: '',
  ENV: '',
  FILE_DIR_NAME: 'PexaCRM',
  /** Server clock minus phone clock, in milliseconds. */
  DATEMIDDLE: 0,
  CRMIP: '',
  __CRM_URL__: '',
  IMAGE_URL: '',
  IMAGE_URL_TYPE: '',
  IP_LIST: [] as ServerEntry[],
  /** Settings of outside services and of the demo, straight from the environment file. */
  SETTINGS: {} as Settings,
}

/** Optional settings; a feature whose setting is missing says that it is not available. */
interface Settings {
  /** Stands in for the phone's position where no position service exists. Demo only. */
  testPosition?: { lng: number; lat: number }
  /** Where a map begins that belongs to no place, in BD-09. */
  mapCentre?: { lng: number; lat: number }
  /** Address of the map tiles, with {x}, {y} and {z}. */
  mapTiles?: string
  /** Service that turns positions into addresses. */
  geocoder?: { url: string; key?: string }
  /** Web page that shows the way from one place to another. */
  directions?: string
  /** Web page of the business registry that tells of a company. */
  companyRegistry?: string
  /** Gateway of the cloud object storage for photos; an object's key follows the address. */
  objectStorage?: { url: string }
  /** The messenger's official account, and the values that its server signs our pages with. */
  messenger?: { appId: string; timestamp: number; nonceStr: string; sdk: string }
  /** Service that counts who has read and liked articles and discussions. */
  readCounts?: string
  /** The organisation at the top: reports can be asked for it. */
  headquarters?: { id: string; name: string }
  /** Number under which users reach the support. */
  support?: string
  /** Business-card recognition, with the account there. */
  cardScan?: { url: string; PIN: string; user: string; pass: string }
}

/**
 * What the silent re-login needs. The password is held in memory only, and read while the page
 * starts: who needs it waits for `password`.
 */
export const login = { Quor_User_name: '', Quor_User_postnId: '', password: Promise.resolve('') }

export const current_version_number = (): string => `${ROOT.VERSION}.${ROOT.MINI_VERSION}`

export const isPhone = (): boolean => ['iphone', 'ipad', 'android'].includes(ROOT.CLIENT_TYPE)

const CLIENT_WORDS: [word: string, type: ClientType][] = [
  ['micromessenger', 'weixin'],
  ['iphone', 'iphone'],
  ['ipad', 'ipad'],
  ['android', 'android'],
]

export function getplaftorm(userAgent: string): ClientType {
  const agent = userAgent.toLowerCase()
  return CLIENT_WORDS.find(([word]) => agent.includes(word))?.[1] ?? 'web'
}

/** Fills `ROOT`. Answers false when the environment file could not be read. */
export async function configure(): Promise<boolean> {
  ROOT.CLIENT_TYPE = getplaftorm(navigator.userAgent)
  login.password = getCredential('Quor_user_password')
  const read = await init_net()
  ROOT.__URL__ = getItem('Quor_PUBLIC_URL') || `${ROOT.IP}/action`
  ROOT.__CRM_URL__ = `${ROOT.CRMIP}/action`
  login.Quor_User_name = getItem('Quor_User_name')
  login.Quor_User_postnId = getItem('Quor_User_postnId')
  return read
}

const FILE_TEXTS = [
  'APP_ID', 'APP_ID2', 'VERSION', 'MINI_VERSION', 'IMAGE_URL', 'IMAGE_URL_TYPE', 'CRMIP', 'DOWNLOAD_URL', 'ENV', 'SHARE_URL', 'SHARE_LOGO',
] as const

async function init_net(): Promise<boolean> {
  try {
    const reply = await fetch('./config/config.json')
    if (!reply.ok) throw new Error(reply.statusText)
    const file = (await reply.json()) as Record<string, unknown>
    for (const key of FILE_TEXTS) ROOT[key] = typeof file[key] === 'string' ? file[key] : ''
    ROOT.IP_LIST = Array.isArray(file.IP_LIST) ? file.IP_LIST.filter(isServerEntry) : []
    ROOT.SETTINGS = (file.SETTINGS ?? {}) as Settings
    chooseServer(ROOT.IP_LIST)
    return true
  } catch {
    // The server chosen earlier still serves.
    ROOT.IP = storedServer()?.val ?? ''
    return false
  }
}

const isServerEntry = (entry: unknown): entry is ServerEntry =>
  typeof (entry as ServerEntry | null)?.val === 'string' && (entry as ServerEntry).val !== ''

export const storedServer = () => readJson<ServerEntry>('APP_IP', isServerEntry)

export const storedServers = () =>
  readJson<unknown[]>('APP_IP_LIST', Array.isArray)?.filter(isServerEntry)

/** Keeps the user's choice and list of servers, and adds the servers that are new in the file. */
function chooseServer(offered: ServerEntry[]): void {
  if (!getItem('APP_IP_LIST_RESET')) {
    setItem('APP_IP_LIST', '')
    setItem('APP_IP_LIST_RESET', 'true')
  }
  // The choice stands even where the list beside it can't be read, and the other way round.
  const choice = getItem('APP_IP_LIST') ? storedServer() : undefined
  const kept = storedServers() ?? []
  const list = [...kept, ...offered.filter((entry) => !kept.some(({ val }) => val === entry.val))]
  const chosen = choice ?? list[0]
  if (!chosen) return
  ROOT.IP = chosen.val
  setItem('APP_IP', JSON.stringify(chosen))
  setItem('APP_IP_LIST', JSON.stringify(list))
}

/** Takes the browser's word on whether there is a network, now and at every change. */
export function watchNetwork(): void {
  addEventListener('online', checkNetwork)
  addEventListener('offline', checkNetwork)
}

function checkNetwork(): void {
  ROOT.__ONLINE__ = navigator.onLine
}

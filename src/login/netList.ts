import { ROOT, storedServer, storedServers, type ServerEntry } from '@/app/config'
import { isWebAddress } from '@/platform/browser'
import { readJson, setItem } from '@/platform/storage'
import type { Lov } from '@/services/lov'

const holds = (entry: ServerEntry, address: string) => entry.val.toLowerCase().includes(address.toLowerCase())

/** The servers of the stored list and of the value lists that the main page left here. */
export function loadServers(): { netList: ServerEntry[]; currentNet: ServerEntry } {
  const netList = (storedServers() ?? []).map(({ name, val }) => ({ name, val }))
  for (const { name, val } of knownServers()) {
    // An empty address would "match" and overwrite the first entry.
    if (!isWebAddress(val)) continue
    const known = netList.find((entry) => holds(entry, val))
    if (known) Object.assign(known, { name, val })
    else netList.push({ name, val })
  }
  setItem('APP_IP_LIST', JSON.stringify(netList))
  return { netList, currentNet: { name: '', val: ROOT.IP, ...storedServer() } }
}

function knownServers(): Lov[] {
  const values = readJson<Lov[]>('Quor_StaticValue_json_string', Array.isArray) ?? []
  const group = (type: string) => values.filter((value) => value?.type === type)
  const own = ROOT.APP_ID.includes('corvel') ? group('QZ_NET_LIST_ZY') : []
  return own.length ? own : group('QZ_NET_LIST_JX')
}

/** Chooses the server for the next start. False for what can't be a server's address. */
export function saveServer(address: string, netList: ServerEntry[]): boolean {
  // What the app adds to it begins with the "/".
  const val = address.trim().replace(/[\s/]+$/, '')
  if (!/^https?:\/\/[^\s/?#]+(\/[^\s?#]*)?$/i.test(val)) return false
  const name = netList.find((entry) => holds(entry, val))?.name ?? '临时服务器'
  return setItem('APP_IP', JSON.stringify({ val, name }))
}

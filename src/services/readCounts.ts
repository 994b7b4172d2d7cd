import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { within } from './http'

/** What was read or liked. */
export interface Counted {
  OBJECT: 'knowledge' | 'forum'
  OBJ_ID: string
}
type Event = 'read' | 'like'

/** A total, or the list of the user's own events. */
export interface Counts {
  num1?: number | string
  length?: number
}

/** Tells the read-count service that the user has read or liked something; nobody waits for its answer. */
export function recordEvent(counted: Counted, DC_TYPE: Event): void {
  const { id, corpid } = root.user
  // Behind the path there may be tokens, which are no business of an outside service.
  const URL = location.origin + location.pathname
  const by = { CREATED_BY: id, LAST_UPD_BY: id, VISITOR_ID: id }
  void ask('read', { ...counted, CORP_ID: corpid, ...by, BROWSER: '', IP_ADDR: '', URL, QUR_STR: '', DC_TYPE })
}

/** How often something was read or liked; with `get`, the user's own events. Nothing without an answer; where no service is set up it is empty. */
export function queryCounts(path: 'total' | 'gettotal' | 'get', counted: Counted, DC_TYPE: Event): Promise<Counts | undefined> {
  const { id, corpid } = root.user
  return ask(path, { ...counted, CORP_ID: corpid, ...(path === 'get' && { VISITOR_ID: id }), DC_TYPE })
}

const PATIENCE = 10_000

async function ask(path: string, body: object): Promise<Counts | undefined> {
  const url = ROOT.SETTINGS.readCounts
  if (!url) return {}
  const request = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }
  try {
    const reply = await within(PATIENCE, async (signal) => (await fetch(`${url}/admin/pexadc/${path}.php`, { ...request, signal })).json())
    return (reply as { result?: Counts | null }).result ?? undefined
  } catch {
    return undefined
  }
}

import { reactive } from 'vue'
import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { pick } from '@/pickers/protocol'
import { getlov } from '@/services/lov'

interface Organisation {
  id: string
  name: string
  /** Its level as the server counts them. */
  levelNum?: unknown
}

/** The levels below the firm itself; the sales centres only where a report asks for them. */
const LEVELS = [
  { placeholder: '请选择营销中心', missing: '请先选择营销中心！' },
  { placeholder: '请选择大区', missing: '请先选择大区！' },
  { placeholder: '请选择区域', missing: '请先选择区域！' },
  { placeholder: '请选择办事处', missing: '请先选择办事处！' },
  { placeholder: '请选择销售中心' },
]
const WORDS = ['One', 'Two', 'Three', 'Four', 'Five']

interface OrgLevel extends Organisation {
  placeholder: string
  /** It lies below the user's own organisation. */
  isOpen: boolean
}

export interface OrgFilter {
  top: Organisation
  levels: OrgLevel[]
  /** Whose figures are asked for: what was chosen last, at first the user's own organisation. */
  chosen: Organisation
  /** Lets the user choose among the organisations of the level above. */
  choose(level: number, stack: PageStack): Promise<void>
  /** Takes a choice back: the level above counts again. */
  clear(level: number): void
}

const NONE = { id: '', name: '' }

/** The organisations that narrow a report, from the top down. What lies above the user is fixed. */
export function orgFilter({ withCentres = false } = {}): OrgFilter {
  const { org_id: id, org_name: name, orgLevel = '', orgLevelNum: levelNum, parentOrgId = '', parentOrgName = '' } = root.user
  const { marketingCenter = '', region = '', area = '' } = root.user
  const own = { id, name, levelNum }
  const firm = ROOT.SETTINGS.headquarters ?? NONE
  const at = WORDS.indexOf(orgLevel)
  const isKnown = at >= 0 || withCentres
  /** The user's own level among those below the firm; whoever stands at no known one belongs to a sales centre. */
  const ownLevel = at >= 0 ? at - 1 : LEVELS.length - 1
  // The centre comes as a code or as its name.
  const named = [getlov(marketingCenter, 'QZ_VIS_CENTER'), region, area].map((text) => ({ id: '', name: String(text ?? '') }))

  const first = (level: number): Organisation => {
    if (!isKnown) return NONE
    if (level === ownLevel) return own
    return named[level] ?? (level < ownLevel ? { id: parentOrgId, name: parentOrgName } : NONE)
  }
  const filter: OrgFilter = reactive({
    top: at === 0 ? own : isKnown ? firm : NONE,
    levels: LEVELS.slice(0, withCentres ? 5 : 4).map(({ placeholder }, level) => ({ ...first(level), placeholder, isOpen: isKnown && level > ownLevel })),
    chosen: own,
    async choose(level, stack) {
      const above = level ? filter.levels[level - 1]! : filter.top
      if (!above.id) return showAlert(LEVELS[level - 1]?.missing ?? '')
      const row = await pick('org.report.pick', stack, { currentSelectOrgId: above.id })
      if (row) set(level, { id: row.orgId, name: row.orgName, levelNum: row.orgLevelNum })
    },
    clear(level) {
      set(level, NONE)
      // Of some levels above the user only the names are known.
      filter.chosen = { ...([...filter.levels.slice(0, level)].reverse().find(({ id }) => id) ?? own) }
    },
  })
  /** What lies below belonged to the former choice. */
  function set(level: number, organisation: Organisation) {
    filter.levels.forEach((one, at) => at >= level && Object.assign(one, at === level ? organisation : NONE))
    filter.chosen = { ...organisation }
  }
  return filter
}

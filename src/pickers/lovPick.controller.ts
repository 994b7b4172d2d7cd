import { toRaw } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { root, type PageData } from '@/app/state'
import type { Lov, Region } from '@/services/lov'
import type { ValueQuestion } from './lovPick'
import { NONE, PLEASE_CHOOSE } from './pick.controller'
import { takeLaunch, type Choice } from './protocol'

/** Something to choose: what is stored and what the user reads. */
export interface Value {
  val: string
  name: string
}

export interface ValuePick {
  title: string
  choices: Value[]
  offersNone: boolean
  /** The value that is chosen now. */
  marked: unknown
  choose(val: string): void
  back(): void
  /** The page lies within a tab, which has a toolbar of its own. */
  pxaTabSecondPageFlag?: boolean
}

function valuePick(screen: ValuePick, marked: unknown, answer: (val: string) => void): void {
  screen.marked = marked
  screen.choose = (val) => {
    if (isEmpty(val)) return showAlert(PLEASE_CHOOSE)
    screen.marked = val
    answer(val)
  }
}

const VALUES = {
  lov: (row: Lov | Region): Value => row as Lov,
  address: (row: Lov | Region): Value => ({ val: (row as Region).n, name: (row as Region).n }),
}

/** Chooses an entry of a value list or a place, and writes it into the caller's record. */
export function lovPickController(screen: ValuePick & PageData<ValueQuestion>, kind: keyof typeof VALUES): void {
  const { close } = takeLaunch()
  const { title, offered, required, field } = screen.pageData
  const record = screen.pageData.record as Record<string, unknown>
  valuePick(screen, record[field], (val) => {
    record[field] = val === NONE ? '' : val
    close()
  })
  screen.title = title
  // A place can always be left open.
  screen.offersNone = !required || kind === 'address'
  screen.choices = Object.freeze(toRaw(offered).map(VALUES[kind])) as Value[]
  screen.back = close
}

/** Chooses from a list that the caller made. */
export function selectPickController(screen: ValuePick): void {
  const launch = takeLaunch()
  const choices: Choice[] = root.selectPickArr
  valuePick(screen, root.selectPickVal, (val) =>
    launch.answer(val === NONE ? null : toRaw(choices.find((choice) => choice.val === val))),
  )
  screen.title = root.pickTitle
  screen.offersNone = !root.pickRequired
  screen.choices = choices
  screen.back = launch.close
}

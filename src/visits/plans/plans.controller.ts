/*
 * Keeps a list of planned visits in memory and edits one of them at a time. The list's controller
 * puts the stack, the rows and the current plan on its screen; the item's controller works on a
 * screen that sees the same state. Opening a plan stores it first and then pushes the page, whose
 * controller reads it once when it starts. Saving and submitting write into that very object, so
 * the row and the open page can't drift apart.
 */
import { showAlert } from '@/app/alert'
import { systemDate } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { pick } from '@/pickers/protocol'

/** A visit that the user means to make. */
export interface PlannedVisit {
  /** The account's. */
  name?: string
  /** The day, yyyy-MM-dd. */
  planSeeTime?: string
  createTime?: string
  submitTime?: string
  state?: '未提交' | '已提交'
}

export interface PlanList {
  saleSeeList: PlannedVisit[]
  saleSeeItem: PlannedVisit
  saleSeeNavigator: PageStack
  open(item?: PlannedVisit): void
}

/** Plans are kept only as long as the list is open; it begins with those that come with the app. */
export function planListController(screen: PlanList): void {
  const stack = createStack()
  Object.assign(screen, {
    saleSeeList: [],
    saleSeeNavigator: stack,
    open(item = {}) {
      // Must be set before the push: the item's controller takes its plan from here and doesn't
      // look again.
      screen.saleSeeItem = item
      stack.pushPage('html/saleSee/newSaleSee')
    },
  } satisfies Partial<PlanList>)
  void fetch('./json/analog.json')
    .then((reply) => (reply.ok ? (reply.json() as Promise<PlannedVisit[]>) : []))
    .then((samples) => screen.saleSeeList.push(...samples))
    // Without samples the list begins empty.
    .catch(() => {})
}

export interface PlanItem {
  selectWeekStr: string
  /** The days of the month in the chosen week, from Monday. */
  calWeekDay: number[]
  /**
   * `month` counts from 1, and `firstWeekday` is the weekday of the month's first day, with Friday
   * as 5.
   */
  chooseDay(year: number, month: number, day: number, monthDays: number, lastMonthDays: number, firstWeekday: number): void
  chooseAccount(): Promise<void>
  save(): void
  submit(): void
}

const two = (value: number) => String(value).padStart(2, '0')

export function planItemController(screen: PlanItem & PlanList): void {
  const item = screen.saleSeeItem
  const keep = (changes: PlannedVisit, text: string) => {
    Object.assign(item, changes)
    // Compares by identity, so a plan opened from the list, or saved before, gets no second row.
    if (!screen.saleSeeList.includes(item)) screen.saleSeeList.push(item)
    showAlert(text)
  }
  Object.assign(screen, {
    selectWeekStr: '',
    calWeekDay: [],
    chooseDay(year, month, day, monthDays, lastMonthDays, firstWeekday) {
      // Monday is 1 and Sunday 7; the remainder 0 stands for Sunday. Day 10 with a first weekday
      // of 5 gives 14 % 7 = 0, hence 7.
      const weekday = (day + firstWeekday - 1) % 7 || 7
      screen.selectWeekStr = `周${'一二三四五六日'.charAt(weekday - 1)}`
      screen.calWeekDay = [1, 2, 3, 4, 5, 6, 7].map((other) => {
        // Days outside the month wrap into its neighbours: Saturday the 2nd gives 2 - 6 + 1 = -3
        // for Monday, and with 29 days last month that is the 26th.
        const at = day - weekday + other
        return at < 1 ? at + lastMonthDays : at > monthDays ? at - monthDays : at
      })
      item.planSeeTime = `${year}-${two(month)}-${two(day)}`
    },
    async chooseAccount() {
      const account = await pick('accnt.pick', screen.saleSeeNavigator, { currentSelectAccnt: null })
      // `undefined` leaves the name as it was, while `null` empties it.
      if (account !== undefined) item.name = account?.acctName ?? ''
    },
    save: () => keep({ createTime: systemDate(), state: '未提交' }, '保存成功'),
    submit: () => keep({ submitTime: systemDate(), state: '已提交' }, '提交成功'),
  } satisfies PlanItem)
}

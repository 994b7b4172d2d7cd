/*
 * Takes an outlet's daily report, typed in a big and a small unit and also kept as totals in the
 * smallest one. Loading fills in the unit names, their factors and the stock; a watcher turns each
 * typed count into the totals; submitting checks the outgoing amount against the stock and sends
 * the whole report. All of this works on one report object that the screen shares. The load starts
 * as soon as the controller is set up.
 */
import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { root, type PageData } from '@/app/state'
import { WHOLE, type Count, type CountRule } from '@/goods/counts'
import type { CollectingOpener, OfRecord } from '@/records/collecting'
import type { InUnits, LedgerLine } from './ledgers'
import { queryLine, sendReport, type LineState } from './requests'

/** What came and went at an outlet on a day, in both units of the product. */
export interface OutletDay {
  id: string
  acctId: string
  prodId: string
  orgId?: string
  postnId?: string
  /**
   * The first ten characters of the loaded time; lastUpdated2 holds all of it.
   */
  lastUpdated: string
  lastUpdated2: string
  submitName: string
  maxUnit: string
  minUnit: string
  maxInCount: Count
  minInCount: Count
  maxOutCount: Count
  minOutCount: Count
  yesMaxCount: Count
  yesMinCount: Count
  /**
   * Today's stock as loaded, in both units. It is the ceiling for what may go out.
   */
  dayMaxCount: Count
  dayMinCount: Count
  /** How many of the smallest unit each holds. */
  maxUnitTransfer: Count
  minUnitTransfer: Count
  /** In the smallest unit. */
  yesStock: Count
  todayStock: Count
  todayIn: Count
  todayOut: Count
  quantityIn: Count
  quantityOut: Count
  minimum_unit: string
}

/**
 * Stands in for units that the server leaves out, so that names are empty and counts and factors 0
 * instead of undefined.
 */
const NONE = { maxUnitName: '', maxUnitCount: 0, maxUnitTransfer: 0, minUnitName: '', minUnitCount: 0, minUnitTransfer: 0 }

interface LoadedLine extends Pick<OutletDay, 'id' | 'lastUpdated' | 'submitName' | 'quantityIn' | 'quantityOut' | 'yesStock' | 'todayStock'> {
  yesStockUnit?: InUnits
  todayStockUnit?: InUnits
}

export interface OutletReport extends CollectingOpener, PageData<OfRecord<LedgerLine>> {
  reportPsi: OutletDay
  /** Of the account that it was opened from: nothing can be typed then. */
  ItemPageIsReadOnly: boolean
  state: LineState
  /** No more goes out than is there. */
  outRule(unit: 'maxOutCount' | 'minOutCount'): CountRule
  load(): Promise<void>
  submit(): Promise<void>
}

export function outletReportController(screen: OutletReport): void {
  const { id, acctId, prodId, orgId } = screen.pageData.record
  screen.reportPsi = {
    id, acctId, prodId, orgId, postnId: root.user.postn_id, lastUpdated: '', lastUpdated2: '', submitName: '', maxUnit: '', minUnit: '',
    maxInCount: 0, minInCount: 0, maxOutCount: 0, minOutCount: 0, yesMaxCount: 0, yesMinCount: 0, dayMaxCount: 0, dayMinCount: 0,
    maxUnitTransfer: 0, minUnitTransfer: 0, yesStock: 0, todayStock: 0, todayIn: 0, todayOut: 0, quantityIn: 0, quantityOut: 0, minimum_unit: '',
  }
  // Read back from the screen, not kept from the literal: on a Vue reactive screen this is the
  // tracked object, and the watcher below would notice no change in the plain one.
  const report = screen.reportPsi

  // With factors 12 and 1, counts of 2 and 1 give 25. Typed counts may be strings, hence Number,
  // and each unit's share is cut to a whole number before they are added.
  const inSmallest = (big: Count, small: Count) =>
    Math.trunc(Number(big) * Number(report.maxUnitTransfer)) + Math.trunc(Number(small) * Number(report.minUnitTransfer))
  // Just as much as the stock is allowed; one more is too much.
  const isTooMuch = ({ maxOutCount, minOutCount }: OutletDay) =>
    inSmallest(maxOutCount, minOutCount) > inSmallest(report.dayMaxCount, report.dayMinCount)
  const sum = () => {
    report.todayIn = inSmallest(report.maxInCount, report.minInCount)
    report.todayOut = inSmallest(report.maxOutCount, report.minOutCount)
  }
  // At once: a report may follow the last key.
  watch(() => [report.maxInCount, report.minInCount, report.maxOutCount, report.minOutCount], sum, { flush: 'sync' })

  Object.assign(screen, {
    state: 'loading',
    outRule: (unit) => ({
      ...WHOLE,
      // The step is tried out on a copy of the report, together with the other unit's present
      // count. If it would exceed the stock, the count stays where it is, as a whole number. Steps
      // down aren't checked, so a count typed too high can be brought back.
      step(count, by) {
        const next = WHOLE.step(count, by)
        return by > 0 && isTooMuch({ ...report, [unit]: next }) ? Math.trunc(Number(count)) : next
      },
    }),
    async load() {
      const line = await queryLine<LoadedLine>(screen, { acctId, prodId })
      // Both a failed query and a line without figures end here with the starting zeros;
      // screen.state tells which it was.
      if (!line) return
      const { lastUpdated = '', ...figures } = line
      const [yesterday, today] = [{ ...NONE, ...line.yesStockUnit }, { ...NONE, ...line.todayStockUnit }]
      Object.assign(report, {
        id: figures.id, submitName: figures.submitName, quantityIn: figures.quantityIn, quantityOut: figures.quantityOut,
        yesStock: figures.yesStock, todayStock: figures.todayStock, lastUpdated: lastUpdated.slice(0, 10), lastUpdated2: lastUpdated,
        maxUnit: yesterday.maxUnitName, minUnit: yesterday.minUnitName, yesMaxCount: yesterday.maxUnitCount, yesMinCount: yesterday.minUnitCount,
        dayMaxCount: today.maxUnitCount, dayMinCount: today.minUnitCount, maxUnitTransfer: today.maxUnitTransfer, minUnitTransfer: today.minUnitTransfer,
      })
    },
    async submit() {
      // Checked again because a typed count doesn't pass through step.
      if (isTooMuch(report)) return showAlert('今日出库数量不能大于今日库存数量')
      await sendReport(screen, report)
    },
  } satisfies Partial<OutletReport>)
  void screen.load()
}

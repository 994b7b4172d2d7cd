import { formatDate } from '@/app/helpers'
import { root } from '@/app/state'
import type { PageStack } from '@/app/stack'
import { addCalendarEvent } from '@/platform/calendarEvents'

/** What a follow-up is written about. One of the ids names the record. */
export interface FlowUpModel {
  /** The kind of record, as the writer shows it. */
  titleName: string
  titleVal: string
  accntId?: string
  clueId?: string
  optyId?: string
  serviceId?: string
}

declare module '@/app/state' {
  interface Shared {
    /** For the follow-up writer, which takes it when it opens. */
    flowUpModel: FlowUpModel | undefined
    /** Runs after the follow-up has been saved. */
    flowupCallBack: (() => void) | undefined
    flowUpNavigator: PageStack
  }
}

export function writeFlowUp(navigator: PageStack, model: FlowUpModel, callback?: () => void): void {
  Object.assign(root, { flowupCallBack: callback, flowUpModel: model, flowUpNavigator: navigator })
  navigator.pushPage('html/common/flow.up')
}

const HOUR = 3_600_000

/** Puts a reminder of an hour into the phone's calendar, where it has one the app can write to. */
export async function createEvent(title: string, tips: string, dt: string): Promise<void> {
  const start = formatDate(dt)
  const event = { title, location: '来自PexaCRM', notes: tips, start, end: new Date(start.getTime() + HOUR) }
  try {
    await addCalendarEvent(event)
    console.info('reminder added')
  } catch (error) {
    console.info('no reminder:', error)
  }
}

import { ability } from './phone'

interface CalendarEvent {
  title: string
  location: string
  notes: string
  start: Date
  end: Date
}

declare module './phone' {
  interface Phone {
    addCalendarEvent(event: CalendarEvent): Promise<void>
  }
}

/** Adds an event to the phone's own calendar. */
export const addCalendarEvent = async (event: CalendarEvent): Promise<void> => ability('addCalendarEvent')(event)

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, reactive } from 'vue'
import { visitCalendar } from './calendar'
import CalendarStrip from './CalendarStrip.vue'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 2, 31, 10) }))
afterEach(() => void vi.useRealTimers())

function open() {
  const calls: string[][] = []
  const host = reactive({ currentDate: '', isLeaveFlag: false, switchQueryParams: (...call: string[]) => void calls.push(call) })
  return { calls, host, calendar: visitCalendar(host) }
}

test('every change of the mode lists today again', () => {
  const { calls, calendar } = open()
  expect([calls.length, calendar.title]).toEqual([0, '2024年03月31日'])
  calendar.changeCalendarStyle('month')
  calendar.filterTaskByDay(new Date(2024, 2, 5))
  calendar.changeCalendarStyle('week')
  expect(calls).toEqual([['2024-03-31', 'notVisit', ''], ['2024-03-05', 'notVisit', ''], ['2024-03-31', 'notVisit', '']])
  expect(calendar.title).toBe('2024年03月06周')
  // Only Sunday belongs to the month.
  expect(calendar.cells.map((day) => day.getDate())).toEqual([31, 1, 2, 3, 4, 5, 6])
})

test('marks are of the calendar, not of the list', () => {
  const { calls, calendar } = open()
  calendar.changeCalendarStyle('month')
  expect(calendar.chosen).toEqual(['2024-03-31'])
  calendar.filterTaskByDay(new Date(2024, 2, 5))
  expect(calendar.chosen).toEqual(['2024-03-05'])
  // A blank cell takes the mark and chooses nothing.
  const listed = calls.length
  calendar.mark(new Date(2024, 3, 1))
  expect([calendar.chosen, calls.length]).toEqual([['2024-04-01'], listed])
  // In its own month that day is not marked.
  calendar.postChange(1)
  expect(calendar.chosen).toEqual([])
  calendar.changeToCurrent()
  expect(calendar.chosen).toEqual(['2024-03-31'])
  calendar.postChange(1)
  calendar.postChange(-1)
  expect(calendar.chosen).toEqual(['2024-03-31', '2024-03-05'])
})

test('looking at other months leaves the list, also from the 31st on', () => {
  const { calls, calendar } = open()
  calendar.changeCalendarStyle('month')
  calendar.postChange(1)
  expect(calendar.title).toBe('2024年4月')
  for (let i = 0; i < 4; i++) calendar.postChange(-1)
  expect(calendar.title).toBe('2023年12月')
  expect(calls).toHaveLength(1)
})

test.each([[-120, 20, '2024年4月'], [120, -20, '2024年2月'], [60, 180, '2024年3月'], [-20, 0, '2024年3月']])('a thumb that moves by %i, %i shows %s', (x, y, title) => {
  const { host, calendar } = open()
  calendar.changeCalendarStyle('month')
  const place = document.createElement('div')
  createApp(CalendarStrip, { calendar, host }).mount(place)
  const touch = (type: string, clientX: number, clientY: number) =>
    place.firstElementChild!.dispatchEvent(Object.assign(new Event(type), { changedTouches: [{ clientX, clientY }] }))
  touch('touchstart', 200, 200)
  touch('touchend', 200 + x, 200 + y)
  expect(calendar.title).toBe(title)
})

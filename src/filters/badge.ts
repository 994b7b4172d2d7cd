import { isEmpty, readNumber } from '@/app/helpers'

// In a file of its own, so that the side menu doesn't bring all filters to the home screen.

export function autoSubnum(count: unknown): string {
  if (isEmpty(count)) return '0'
  return readNumber(count) > 99 ? '99+' : String(count)
}

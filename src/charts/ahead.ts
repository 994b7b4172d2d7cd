import { later } from '@/app/state'

/** For lists that lead to charts: fetches the kit while the user still reads. */
export const fetchAhead = (): void => void later(() => void import('./kit').catch(() => undefined), 300)

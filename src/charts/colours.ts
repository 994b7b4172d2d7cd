import { ROOT } from '@/app/config'

/** The slices of pie charts, in this order. */
export const aPieChartColor = ['#C23531', '#2F4554', '#91C7AE', '#61A0A8', '#D48265', '#66CDAA', '#808000']

/** Pixels of the home screen's chart of the best opportunities. */
export const HOME_REPORT_HEIGHT = (): number => (['weixin', 'web'].includes(ROOT.CLIENT_TYPE) ? 260 : 240)

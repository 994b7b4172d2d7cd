import { expect, test } from 'vitest'
import { root } from '@/app/state'
import { shownCards } from './homeReport'

test('a home report card needs its flag and its name', () => {
  Object.assign(root, { reportOfOptyTop5: true, salesForecastReportForMe: true, reportOfAccntType: true })
  expect(shownCards()).toEqual([])
  root.homeReportListNum = ['SalesForecastForMe', 'reportOfOptyTop5', 'reportOfOptySaleFunnel']
  expect(shownCards().map(({ flag }) => flag)).toEqual(['reportOfOptyTop5', 'salesForecastReportForMe'])
})

import { expect, test } from 'vitest'
import { judge, lacksSteps } from './steps'

test('the radius counts in whole metres, its edge as inside', () => {
  const north = (metres: number) => ({ lng: 118.77, lat: 32 + (metres / 6370996.81) * (180 / Math.PI) })
  const at = (metres: number) => judge(north(metres), north(0), 1000)
  expect(at(1000.9)).toEqual({ distance: 1000, status: 'Inrange' })
  expect(at(1001.2)).toEqual({ distance: 1001, status: 'Outrange' })
})

test('only a required step without data holds a visit up', () => {
  const steps = (requiredFlag: 'Y' | 'N', dataFlag: 'Y' | 'N') => ({ id: '', steps: [{ id: '', stepId: '', stepName: '', requiredFlag, dataFlag }] })
  expect([steps('Y', 'N'), steps('Y', 'Y'), steps('N', 'N'), { id: '' }].map(lacksSteps)).toEqual([true, false, false, false])
})

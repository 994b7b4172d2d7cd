import { metresBetween, type Place } from '@/platform/places'

// What is shared by whatever is done at an outlet step by step, between signing in and signing out.

export type Flag = 'Y' | 'N' | ''

export interface Step {
  id: string
  /** The step of the pool that its details belong to. */
  stepId: string
  stepName: string
  requiredFlag?: Flag
  dataFlag?: Flag
  imageFlag?: Flag
}

export const lacksSteps = ({ steps = [] }: { id: string; steps?: Step[] }): boolean =>
  steps.some(({ requiredFlag, dataFlag }) => requiredFlag === 'Y' && dataFlag !== 'Y')

export type SignStatus = 'Inrange' | 'Outrange'

/** Whole metres, and whether they lie within the radius. */
export function judge(phone: Place, outlet: Place, radius: number): { distance: number; status: SignStatus } {
  const distance = Math.trunc(metresBetween(phone, outlet))
  return { distance, status: distance <= radius ? 'Inrange' : 'Outrange' }
}

declare module '@/app/events' {
  interface AppEvents {
    /** Something of a visit was saved or may have been: whoever shows it asks the server anew. */
    stepDataSubmit: undefined
  }
}

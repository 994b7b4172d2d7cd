import { root } from '@/app/state'
import { getlov } from '@/services/lov'

interface Way {
  steps: string[]
  /** From 0; none below it. */
  current: number
  /** There is no way on. */
  isOver: boolean
}

/** The stages on the way to a contract, and how far an opportunity has come. */
export function wayOf(stage: string | undefined): Way {
  const now = getlov(stage, 'OPTY_STAGE') ?? ''
  const steps = (root.lov.OPTY_STAGE ?? []).map(({ name }) => name).filter((name) => !name.includes('丢单'))
  return { steps, current: steps.indexOf(now), isOver: now === '失单' }
}

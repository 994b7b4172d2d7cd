import { root } from '@/app/state'

const collator = new Intl.Collator('zh')

/** Goods by their short names, and behind them those without one by their names. */
export function byShortNames<G extends { abbreviation?: string; prodName?: string }>(goods: readonly G[]): G[] {
  const named = goods.filter(({ abbreviation }) => abbreviation)
  const others = goods.filter(({ abbreviation }) => !abbreviation)
  return [
    ...named.sort((one, other) => collator.compare(one.abbreviation!, other.abbreviation!)),
    ...others.sort((one, other) => collator.compare(one.prodName ?? '', other.prodName ?? '')),
  ]
}

/** Only one sales centre is used to that order; others keep the server's. */
export const inOrder = <G extends { abbreviation?: string; prodName?: string }>(goods: readonly G[]): G[] =>
  root.user.marketingCenterType === 'NormalSalesCenter' ? byShortNames(goods) : [...goods]

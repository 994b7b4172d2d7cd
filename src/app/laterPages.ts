/**
 * Pages that screens open already and that are still to be built: until then they say so. Whoever builds
 * one moves its line to the routes of its area.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/wovant_agreement/agreement.item.main': undefined
  }
}

export {}

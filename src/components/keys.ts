import type { InjectionKey } from 'vue'

/** Takes the page away that the component lies on. Not provided outside page stacks. */
export const BACK: InjectionKey<() => void> = Symbol('back')

import { computed, inject, type ComputedRef, type InjectionKey } from 'vue'

/** Whether the page that holds the field is read-only. A page stack ends its reach. */
export const READ_ONLY: InjectionKey<(() => boolean) | undefined> = Symbol('read-only')

/** The field's own state, or its page's. */
export function useReadOnly(own: () => boolean | undefined = () => false): ComputedRef<boolean> {
  const page = inject(READ_ONLY, undefined)
  return computed(() => Boolean(own() || page?.()))
}

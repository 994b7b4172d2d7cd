/** A button at the foot of a record screen. */
export interface Action {
  text: string
  run: () => unknown
  /** Asked before it runs. */
  question?: string
  /** A tap then says that it is not allowed now. */
  disabled?: boolean
  visible?: boolean
  /** Stands out in place of the last one. */
  main?: boolean
  /** Says no to something. */
  tone?: 'bad'
  /** Also there when the record can only be read: to withdraw, confirm or refuse it. */
  always?: boolean
}

/** The actions that a record offers as it is. */
export const offered = (actions: readonly Action[], isReadOnly: boolean): Action[] =>
  actions.filter(({ visible, always }) => visible !== false && (always || !isReadOnly))

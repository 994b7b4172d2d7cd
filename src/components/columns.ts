/** A column of a table. */
export interface Column<R> {
  title: string
  value(row: R): unknown
  /** Numbers stand below each other. */
  number?: true
  /** Characters that have room side by side, in a table that scrolls sideways anyway. */
  width?: number
  visible?(): boolean
  /** The cell leads somewhere. */
  open?(row: R): unknown
  /** Whether the row is chosen, shown in place of the value, which then only names it. As the first column it stays with the next one. */
  ticked?(row: R): boolean
  /** A sign in place of the value, which then only names it. */
  icon?(row: R): string
}

type Fields = Record<string, unknown>

/** The record that holds the path's last field, and that field's name. */
function resolve(screen: object, path: string): [record: Fields | undefined, field: string] {
  const names = path.split('.')
  const field = names.pop()!
  const record = names.reduce<unknown>((at, name) => (at as Fields | undefined)?.[name], screen)
  return [record as Fields | undefined, field]
}

/** The value at a dotted path, which begins at the screen or at one below it. */
export function readAt(screen: object, path: string): unknown {
  const [record, field] = resolve(screen, path)
  return record?.[field]
}

export function writeAt(screen: object, path: string, value: unknown): void {
  const [record, field] = resolve(screen, path)
  if (!record) throw new Error(`no record at ${path}: the screen that shows the picker's stack must hold it`)
  record[field] = value
}

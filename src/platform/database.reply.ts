const QUOTE = 34
const BACKSLASH = 92
const BRACKET = 91
const OPEN = new Set([BRACKET, 123])
const CLOSE = new Set([93, 125])

/**
 * Reads a JSON reply whose list of rows may be too long to be held at once. The rows of the field
 * `rowsField` go to `take`, some at a time; the rest of the body is the answer, undefined when it is no JSON.
 */
export async function readReply(
  reply: Response,
  rowsField: string,
  chunk: number,
  take: (rows: object[]) => void,
): Promise<unknown> {
  const startsRows = new RegExp(`"${rowsField}"\\s*:\\s*$`)
  const decoder = new TextDecoder()
  const reader = reply.body?.getReader()
  /** The body but for the rows. */
  let rest = ''
  /** What has arrived and is neither in `rest` nor taken, and how far it has been looked at. */
  let text = ''
  let at = 0
  let depth = 0
  let inText = false
  let inRows = false
  let rows = 0

  const takeUntil = (end: number) => {
    if (rows > 0) take(JSON.parse(`[${text.slice(0, end).replace(/^\s*,/, '')}]`) as object[])
    text = text.slice(end)
    at -= end
    rows = 0
  }

  const scan = () => {
    for (; at < text.length; at++) {
      const code = text.charCodeAt(at)
      if (inText) {
        if (code === BACKSLASH) at++
        else if (code === QUOTE) inText = false
      } else if (code === QUOTE) {
        inText = true
      } else if (OPEN.has(code)) {
        depth++
        if (code !== BRACKET || depth !== 2 || !startsRows.test(rest + text.slice(0, at))) continue
        rest += text.slice(0, at + 1)
        text = text.slice(at + 1)
        at = -1
        inRows = true
      } else if (CLOSE.has(code)) {
        depth--
        if (!inRows) continue
        if (depth === 1) {
          takeUntil(at)
          inRows = false
        } else if (depth === 2 && ++rows === chunk) {
          takeUntil(at + 1)
        }
      }
    }
  }

  try {
    while (reader) {
      // A connection that breaks leaves half a body, which is no JSON.
      const { done, value } = await reader.read().catch(() => ({ done: true, value: undefined }))
      text += decoder.decode(value, { stream: !done })
      scan()
      if (done) break
    }
  } finally {
    reader?.cancel().catch(() => {})
  }
  try {
    return inRows ? undefined : (JSON.parse(rest + text) as unknown)
  } catch {
    return undefined
  }
}

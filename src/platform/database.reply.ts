/** Rows that are handed over in one go; other work gets its turn in between. */
const CHUNK = 500

const QUOTE = 34
const BACKSLASH = 92
const BRACKET = 91
const BRACKET_END = 93
const BRACE = 123
const BRACE_END = 125

/**
 * Reads a JSON reply whose list of rows may be too long to be held at once. The rows of the field
 * `rowsField` go to `take`, some at a time; the rest of the body is the answer, undefined when it is no JSON.
 */
export async function readReply(
  reply: Response,
  rowsField: string,
  take: (rows: object[]) => void,
): Promise<unknown> {
  const startsRows = new RegExp(`"${rowsField}"\\s*:\\s*$`)
  const decoder = new TextDecoder()
  const reader = reply.body?.getReader()
  /** The body but for the rows. */
  let rest = ''
  /** Rows that have arrived and are not taken yet, and how many of them are complete. */
  let pending = ''
  let complete = 0
  let depth = 0
  let inRows = false
  let inText = false
  let isEscaped = false

  const takeRows = (end: string) => {
    if (complete > 0) take(JSON.parse(`[${(pending + end).replace(/^\s*,/, '')}]`) as object[])
    pending = ''
    complete = 0
  }

  const scan = (text: string) => {
    let from = 0
    for (let at = 0; at < text.length; at++) {
      const code = text.charCodeAt(at)
      if (isEscaped) {
        isEscaped = false
      } else if (inText) {
        if (code === BACKSLASH) isEscaped = true
        else if (code === QUOTE) inText = false
      } else if (code === QUOTE) {
        inText = true
      } else if (code === BRACKET || code === BRACE) {
        depth++
        if (code !== BRACKET || depth !== 2 || !startsRows.test(rest + text.slice(from, at))) continue
        rest += text.slice(from, at + 1)
        from = at + 1
        inRows = true
      } else if (code === BRACKET_END || code === BRACE_END) {
        depth--
        if (!inRows) continue
        if (depth === 1) {
          takeRows(text.slice(from, at))
          from = at
          inRows = false
        } else if (depth === 2 && ++complete === CHUNK) {
          takeRows(text.slice(from, at + 1))
          from = at + 1
        }
      }
    }
    if (inRows) pending += text.slice(from)
    else rest += text.slice(from)
  }

  try {
    while (reader) {
      // A connection that breaks leaves half a body, which is no JSON.
      const { done, value } = await reader.read().catch(() => ({ done: true, value: undefined }))
      scan(decoder.decode(value, { stream: !done }))
      if (done) break
    }
  } finally {
    reader?.cancel().catch(() => {})
  }
  try {
    return inRows ? undefined : (JSON.parse(rest) as unknown)
  } catch {
    return undefined
  }
}

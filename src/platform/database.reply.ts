/** Bytes of rows that are handed over in one go; other work gets its turn in between. */
const BATCH = 65_536

const QUOTE = 34
const COMMA = 44
const BACKSLASH = 92
const BRACKET = 91
const BRACKET_END = 93
const BRACE = 123
const BRACE_END = 125

/** Reads pieces that are good until the next one: in the same memory, where the browser can, as it clears away old pieces late. */
function readerOf(body: ReadableStream<Uint8Array<ArrayBuffer>>) {
  try {
    const reader = body.getReader({ mode: 'byob' })
    let space = new Uint8Array(BATCH)
    return {
      async read() {
        const piece = await reader.read(space)
        // The memory goes to the browser and comes back with the bytes.
        if (piece.value) space = new Uint8Array(piece.value.buffer)
        return piece
      },
      cancel: () => reader.cancel(),
    }
  } catch {
    return body.getReader()
  }
}

/**
 * Reads a JSON reply whose list of rows may be too long to be held at once. The rows of the field
 * `rowsField` go to `take`, some at a time, as the bytes of a JSON list that are good for that call alone;
 * the rest of the body is the answer, undefined when it is no JSON. Texts and objects made of all the
 * rows would pile up faster than the browser clears them away.
 */
export async function readReply(
  reply: Response,
  rowsField: string,
  take: (rows: Uint8Array) => void,
): Promise<unknown> {
  const startsRows = new RegExp(`"${rowsField}"\\s*:\\s*$`)
  const decoder = new TextDecoder()
  const reader = reply.body && readerOf(reply.body)
  /** The body but for the rows. */
  let rest = ''
  /** Rows that have arrived and are not taken yet; the same memory serves for all. */
  let pending = new Uint8Array(2 * BATCH)
  let size = 0
  let depth = 0
  let inRows = false
  let inText = false
  let isEscaped = false

  const keep = (bytes: Uint8Array) => {
    if (!inRows) {
      rest += decoder.decode(bytes, { stream: true })
      return
    }
    const needed = size + bytes.length
    if (needed >= pending.length) {
      const larger = new Uint8Array(2 * needed)
      larger.set(pending)
      pending = larger
    }
    pending.set(bytes, size)
    size = needed
  }

  const takeRows = () => {
    // In the place of the bracket or the comma before the first row.
    pending[0] = BRACKET
    pending[size] = BRACKET_END
    take(pending.subarray(0, size + 1))
    size = 0
  }

  const scan = (bytes: Uint8Array) => {
    let from = 0
    const keepTo = (at: number) => {
      keep(bytes.subarray(from, at))
      from = at
    }
    for (let at = 0; at < bytes.length; at++) {
      const code = bytes[at]
      if (isEscaped) {
        isEscaped = false
      } else if (inText) {
        if (code === BACKSLASH) isEscaped = true
        else if (code === QUOTE) inText = false
      } else if (code === QUOTE) {
        inText = true
      } else if (code === BRACKET || code === BRACE) {
        depth++
        if (code !== BRACKET || depth !== 2) continue
        keepTo(at)
        if (!startsRows.test(rest)) continue
        rest += '['
        inRows = true
      } else if (code === BRACKET_END || code === BRACE_END) {
        depth--
        if (!inRows || depth !== 1) continue
        keepTo(at)
        takeRows()
        inRows = false
      } else if (code === COMMA && inRows && depth === 2 && size + at - from >= BATCH) {
        keepTo(at)
        takeRows()
      }
    }
    keepTo(bytes.length)
  }

  try {
    while (reader) {
      // A connection that breaks leaves half a body, which is no JSON.
      const { done, value } = await reader.read().catch(() => ({ done: true, value: undefined }))
      if (value) scan(value)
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

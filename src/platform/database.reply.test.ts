/*
 * Sends JSON bodies through `readReply` in pieces of a chosen size: `read` gathers the batches of
 * rows and the remaining answer, which the tests compare with what went in.
 */
import { expect, test } from 'vitest'
import { readReply } from './database.reply'

const decoder = new TextDecoder()

/** Reads the body as it might come over a weak line: cut anywhere, also within a character. */
async function read(body: string, piece: number, type?: 'bytes') {
  const bytes = new TextEncoder().encode(body)
  // Copies, not views: a byte stream takes over the memory of each piece, which would empty the
  // others.
  const pieces = Array.from({ length: Math.ceil(bytes.length / piece) }, (_, i) => bytes.slice(i * piece, (i + 1) * piece))
  const pull = (line: ReadableStreamDefaultController | ReadableByteStreamController) => {
    if (pieces.length > 0) return line.enqueue(pieces.shift()!)
    line.close()
    // A read into the reader's own memory stays open after the close until it is answered with
    // zero bytes.
    if ('byobRequest' in line) line.byobRequest?.respond(0)
  }
  const stream = new ReadableStream({ type, pull } as UnderlyingSource)
  const taken: unknown[][] = []
  const rest = await readReply(new Response(stream), 'result', (rows) => taken.push(JSON.parse(decoder.decode(rows)) as unknown[]))
  return { taken, rest }
}

const rows = Array.from({ length: 5000 }, (_, i) => ({ id: i, name: `张记"超市],[{\\`, units: [{ count: 1 }, { count: 2 }] }))

test.each([
  [61, undefined],
  [4001, undefined],
  [4001, 'bytes' as const],
  [10_000_000, undefined],
  [10_000_000, 'bytes' as const],
])('rows come a part at a time and whole, however the body is cut (%i bytes, stream of %s)', async (piece, type) => {
  const others = { other: [{ id: 1 }], success: true }
  const { taken, rest } = await read(JSON.stringify({ message: '好', result: rows, ...others }), piece, type)
  // A row takes about 75 bytes, so 5000 make nearly six batches of 65,536.
  expect(taken.length).toBeGreaterThan(3)
  expect(taken.flat()).toEqual(rows)
  expect(rest).toEqual({ message: '好', result: [], ...others })
})

test('a body that breaks off is no answer', async () => {
  // The cut falls inside the last row, so the list never closes.
  expect((await read(JSON.stringify({ success: true, result: rows }).slice(0, -9), 4001)).rest).toBeUndefined()
})

import { connect, createServer, type AddressInfo, type Socket } from 'node:net'

const BYTES_A_SECOND = 400_000 / 8
const ROUND_TRIP = 400
const PACKET = 1460

/** A way to the server as in a shop's back room: 400 kbit/s in all and 400 ms there and back, for whatever a phone loads, its workers too. */
export async function weakLine(server: string): Promise<{ url: string; close(): void }> {
  const port = Number(new URL(server).port)
  /** What each connection still has to bring; they take turns. */
  const arriving = new Map<Socket, Buffer>()
  const later = (run: () => void, time = ROUND_TRIP / 2) => void setTimeout(run, time)

  let last = performance.now()
  let room = 0
  const clock = setInterval(() => {
    const now = performance.now()
    room = arriving.size ? room + ((now - last) / 1000) * BYTES_A_SECOND : 0
    last = now
    while (room > 0 && arriving.size) {
      const [phone, bytes] = arriving.entries().next().value!
      const packet = bytes.subarray(0, PACKET)
      room -= packet.length
      arriving.delete(phone)
      if (bytes.length > PACKET) arriving.set(phone, bytes.subarray(PACKET))
      later(() => phone.write(packet))
    }
  }, 5)

  const line = createServer((phone) => {
    const far = connect(port, '127.0.0.1')
    // A new connection is greeted first.
    const opened = performance.now() + ROUND_TRIP
    phone.on('data', (bytes) => later(() => far.write(bytes), ROUND_TRIP / 2 + Math.max(0, opened - performance.now())))
    far.on('data', (bytes) => arriving.set(phone, Buffer.concat([arriving.get(phone) ?? Buffer.alloc(0), bytes])))
    for (const [one, other] of [[phone, far], [far, phone]] as const) one.on('error', () => other.destroy())
    phone.on('close', () => (arriving.delete(phone), far.destroy()))
  })
  await new Promise<void>((resolve) => line.listen(0, '127.0.0.1', resolve))
  return {
    url: `http://localhost:${(line.address() as AddressInfo).port}`,
    close() {
      clearInterval(clock)
      line.close()
    },
  }
}

// Records carry the time of China, whatever machine serves them: phones compare it with theirs as text.
process.env.TZ = 'Asia/Shanghai'

/** The server's clock: real time plus an offset that tests may set. */
export class Clock {
  offset = 0

  now(): Date {
    return new Date(Date.now() + this.offset)
  }

  /** Now in the form that records carry. */
  text(): string {
    return dateTime(this.now())
  }
}

const two = (value: number) => String(value).padStart(2, '0')

export const date = (at: Date) => `${at.getFullYear()}-${two(at.getMonth() + 1)}-${two(at.getDate())}`

export const dateTime = (at: Date) =>
  `${date(at)} ${two(at.getHours())}:${two(at.getMinutes())}:${two(at.getSeconds())}`

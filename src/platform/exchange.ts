/** Sends a request and reads the body of the reply; `data` is undefined when that is no JSON. */
export type Exchange = (url: string, init: RequestInit) => Promise<ExchangeReply>

export interface ExchangeReply {
  ok: boolean
  status: number
  statusText: string
  data: unknown
  /** The body as it came. */
  text?: string
}

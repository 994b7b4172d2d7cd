/** A refusal on business grounds: the client shows its message to the user. */
export class Refusal extends Error {
  /** What the user saw is no longer so. Phones then give this reason alone, whatever they say of other refusals. */
  isOutdated = false
  /** What the request builds on has been deleted. */
  isGone = false
}

export function refuse(message: string): never {
  throw new Refusal(message)
}

/** Refuses what was done to something that has changed meanwhile. */
export function refuseChanged(message: string): never {
  throw Object.assign(new Refusal(message), { isOutdated: true })
}

export function refuseGone(message: string): never {
  throw Object.assign(new Refusal(message), { isOutdated: true, isGone: true })
}

/** An answer that is sent as it stands, without `result`. */
export class Answer {
  constructor(readonly body: unknown) {}
}

/** An answer whose fields lie beside `success`, not in `result`. */
export const beside = (fields: object) => new Answer({ success: true, ...fields })

/** An answer without any envelope. */
export const bare = (body: unknown) => new Answer(body)

export const envelope = (value: unknown) =>
  value instanceof Answer ? value.body : { success: true, result: value ?? null }

/** A refusal on business grounds: the client shows its message to the user. */
export class Refusal extends Error {}

export function refuse(message: string): never {
  throw new Refusal(message)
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

/** An error response. The app shows its message to the user. */
export class Refusal extends Error {
  constructor(readonly status: number, message: string, readonly data: unknown = null) {
    super(message)
  }
}

/** Ends an operation with an error. A screen can handle special statuses: `refuse(308, '超出预算', { … })`. */
export function refuse(message: string): never
export function refuse(status: number, message: string, data?: unknown): never
export function refuse(first: number | string, message = '', data?: unknown): never {
  throw typeof first === 'string' ? new Refusal(500, first) : new Refusal(first, message, data)
}

/** Adds a document's name to the message of a refusal, for operations on several documents. */
export function withDocumentName<T>(name: string, run: () => T): T {
  try {
    return run()
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return refuse(error.status, `${name}：${error.message}`, error.data)
  }
}

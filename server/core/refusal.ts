/** An answer other than success. Its message is shown to the user. */
export class Refusal extends Error {
  constructor(readonly status: number, message: string, readonly data: unknown = null) {
    super(message)
  }
}

/** Ends an operation: `refuse('库存不足')`, or with a status that the screen knows, `refuse(308, '超出预算', { … })`. */
export function refuse(message: string): never
export function refuse(status: number, message: string, data?: unknown): never
export function refuse(first: number | string, message = '', data?: unknown): never {
  throw typeof first === 'string' ? new Refusal(500, first) : new Refusal(first, message, data)
}

/** Where several documents are handled at once, a refusal names the one that it is about. */
export function about<T>(name: string, run: () => T): T {
  try {
    return run()
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return refuse(error.status, `${name}：${error.message}`, error.data)
  }
}

/** What the app's frame and the host page say to each other. */
export interface HostCall {
  dd: 'call'
  id: number
  name: string
  options: Record<string, unknown>
}

export interface HostAnswer {
  dd: 'answer'
  id: number
  event: 'onSuccess' | 'onFail'
  value?: unknown
}

/** Messages between the frame of the app and the host page. */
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

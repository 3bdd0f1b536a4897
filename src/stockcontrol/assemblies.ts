import { pages } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type { AssemblyOrder, AssemblyRow } from './records'

/** Assembly orders are kept with those of production. */
export const ORDERS = '/api/sys/whManufactureAll'

export const assemblies = pages<AssemblyRow>(`${ORDERS}/getAssemblerList`)
export const readAssembly = (processId: unknown) =>
  call<AssemblyOrder>(`${ORDERS}/detailAssembler`, { processId }, { quiet: true })

/*
 * Reads assembly orders from the server, as a paged list or singly by `processId`, with both
 * requests built on one base path.
 */
import { pages } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type { AssemblyOrder, AssemblyRow } from './records'

/** Assembly orders share the path of production orders. */
export const ORDERS = '/api/sys/whManufactureAll'

export const assemblies = pages<AssemblyRow>(`${ORDERS}/getAssemblerList`)
export const readAssembly = (processId: unknown) =>
  call<AssemblyOrder>(`${ORDERS}/detailAssembler`, { processId }, { quiet: true })

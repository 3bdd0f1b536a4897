import { mergeRecord } from '@/components/document/conflicts'
import { listOf, refused, lockWhile, type Envelope, type PageList } from '@/shell/http'
import { sameId } from '@/shell/session'

/**
 * A row of a list that the user has changed, with what colleagues have stored in it since. What they have deleted the server
 * refuses. Nothing when the list could not be had, which the user has been told.
 */
export async function withStored<Row extends { id: number }>(
  mine: Partial<Row>, then: Row | undefined, read: () => Promise<Envelope<PageList<Row>>>,
) {
  if (!then) return mine
  const answer = await lockWhile(read())
  if (answer.status !== 200) return void refused(answer)
  const now = listOf<Row>(answer.data).find(({ id }) => sameId(id, then.id)) ?? then
  return mergeRecord(mine, then, now)
}

import { mergeRecord } from '@/components/document/conflicts'
import { listOf, lockWhile, showError, type Envelope, type PageList } from '@/shell/http'
import { sameId } from '@/shell/session'

/**
 * Merges the user's changes to a row with changes that colleagues have stored since the list was loaded. The server rejects
 * the row if a colleague has deleted it. If the list cannot be loaded, the user sees an error and the result is undefined.
 * `sent` is the result of the last attempt, which the server may have saved without an answer.
 */
export async function withStored<Row extends { id: number }>(
  mine: Partial<Row>, loaded: Row | undefined, read: () => Promise<Envelope<PageList<Row>>>,
  sent?: Partial<Row>,
) {
  if (!loaded) return mine
  const answer = await lockWhile(read())
  if (answer.status !== 200) return void showError(answer)
  const stored = listOf<Row>(answer.data).find(({ id }) => sameId(id, loaded.id)) ?? loaded
  return mergeRecord(mine, loaded, stored, sent)
}

/** Limits the concurrent requests of long documents. */
const MAX_CONCURRENT = 4

/** Runs `work` on all items, a few at a time. Returns the results in the order of the items. */
export async function mapLimited<Item, Result>(items: Item[], work: (item: Item) => Promise<Result>) {
  const results: Result[] = []
  const next = items.entries()
  const worker = async () => {
    for (const [at, item] of next) results[at] = await work(item)
  }
  await Promise.all(Array.from({ length: MAX_CONCURRENT }, worker))
  return results
}

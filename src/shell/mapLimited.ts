/** A long document must not ask for everything at once. */
const AT_ONCE = 4

/** Works through the items, a few at a time, and answers with the results in their order. */
export async function mapLimited<Item, Result>(items: Item[], work: (item: Item) => Promise<Result>) {
  const results: Result[] = []
  const next = items.entries()
  const worker = async () => {
    for (const [at, item] of next) results[at] = await work(item)
  }
  await Promise.all(Array.from({ length: AT_ONCE }, worker))
  return results
}

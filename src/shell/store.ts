import { createPinia, type Store } from 'pinia'
import { createApp } from 'vue'

/** What several screens share. A form that stays alive needs no store for its draft. */
const pinia = createPinia()
// Requests and sessions use stores before there is a screen: these belong to no screen's app.
createApp({}).use(pinia)

const stores: Store[] = []
pinia.use(({ store }) => void stores.push(store))

/** Empties all stores: what they hold belongs to one user in one company. */
export const emptyStores = () => stores.forEach((store) => store.$reset())

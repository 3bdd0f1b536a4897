import { createPinia, type Store } from 'pinia'
import { createApp } from 'vue'

/** For state that several screens share. A form that stays alive needs no store for its draft. */
const pinia = createPinia()
// Requests and the session use stores before the app exists, so Pinia is installed into a separate, empty app.
createApp({}).use(pinia)

const stores: Store[] = []
pinia.use(({ store }) => void stores.push(store))

/** Resets all stores, since their state belongs to one user in one company. */
export const emptyStores = () => stores.forEach((store) => store.$reset())

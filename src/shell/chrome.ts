import { ref } from 'vue'

/** Files on their way into the forms that are open. */
export const comingFiles = ref(0)

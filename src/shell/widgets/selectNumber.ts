/** Selects a number on focus, so that typing replaces it. Waits for the end of the tap, which would set the cursor. */
export const selectNumber = ({ target }: Event) => void setTimeout(() => (target as HTMLInputElement).select())

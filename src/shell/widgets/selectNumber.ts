/** A number is replaced by what is typed. The tap itself would set the cursor. */
export const selectNumber = ({ target }: Event) => void setTimeout(() => (target as HTMLInputElement).select())

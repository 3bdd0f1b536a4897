/** "21年03月" gives "3月". */
export const monthName = (label: string) => `${Number(label.slice(3, 5)) || ''}月`

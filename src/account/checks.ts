export type FieldState = '' | 'success' | 'error'

export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)
export const isPassword = (text: string) => text.length >= 6 && text.length <= 16

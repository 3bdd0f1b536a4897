/** Whether an external address may be opened or shown. Only web addresses are safe: others could run code. */
export const isWebAddress = (url?: string): url is string => /^https?:\/\//i.test(url ?? '')

/** Replaces http with https, since other users may open a picture on a secure page, which blocks plain http. */
export const secured = (url: string) => url.replace(/^http:/, 'https:')

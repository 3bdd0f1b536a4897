/** Whether an address from outside may be opened or shown: anything but a web page's could run as code. */
export const isWebAddress = (url?: string): url is string => /^https?:\/\//i.test(url ?? '')

/** A secure page shows no picture from a plain address. */
export const secured = (url: string) => (location.protocol === 'https:' ? url.replace(/^http:/, 'https:') : url)

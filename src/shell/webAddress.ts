/** Whether an address from outside may be opened or shown: anything but a web page's could run as code. */
export const isWebAddress = (url?: string): url is string => /^https?:\/\//i.test(url ?? '')

/** Others may look at a picture on a secure page, which shows none from a plain address. */
export const secured = (url: string) => url.replace(/^http:/, 'https:')

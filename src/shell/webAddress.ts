/** Whether an address from outside may be opened or shown: anything but a web page's could run as code. */
export const isWebAddress = (url?: string): url is string => /^https?:\/\//i.test(url ?? '')

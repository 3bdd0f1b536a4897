export const port = Number(process.env.PORT) || 4000

/** Base URL of this server, also for the URLs of stored files. */
export const origin = `http://127.0.0.1:${port}`

/** Enables a fixed sign-in code, and test requests that simulate faults or reset the data. */
export const testAids = process.env.TEST_AIDS === '1'

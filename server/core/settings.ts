export const port = Number(process.env.PORT) || 4000

/** Where this server answers: the addresses of stored files begin with it. */
export const origin = `http://127.0.0.1:${port}`

/** Lets developers and browser tests ask for bad answers and fresh data. */
export const testAids = process.env.TEST_AIDS === '1'

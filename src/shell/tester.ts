/** Patterns of typed texts. */
export const tester = {
  empty: /^\s*$/,
  /** A mobile number of the mainland. */
  mobile: /^1(3\d|4[014-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/,
}

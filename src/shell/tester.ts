/** Patterns of typed texts. */
export const tester = {
  /** A positive whole number. */
  int: /^[1-9]\d*$/,
  /** Digits only, or nothing yet. */
  number: /^\d*$/,
  price: /^(\d+|0\.\d{1,2}|[1-9]\d*\.\d{1,6})$/,
  empty: /^\s*$/,
  /** A mobile number of the mainland. */
  mobile: /^1(3\d|4[014-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/,
}

import { minifySync } from 'vite'

/** A script for the head of the page that calls a function. It can use nothing of the file in which that stands. */
export function inline<Args extends unknown[]>(run: (...args: Args) => void, ...args: Args) {
  const call = `(${run})(${args.map((one) => JSON.stringify(one)).join()})`
  return `<script>${minifySync('head.js', call, { compress: { target: ['chrome87', 'safari14'] } }).code}</script>`
}

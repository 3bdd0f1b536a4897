import { minifySync } from 'vite'

/**
 * A script for the head of the page that calls a function. It can use nothing of the file in which that stands. Where web
 * servers allow only scripts that they know by their hash, nothing in it may change from one release to the next.
 */
export const inline = (run: () => void) =>
  `<script>${minifySync('head.js', `(${run})()`, { compress: { target: ['chrome87', 'safari14'] } }).code}</script>`

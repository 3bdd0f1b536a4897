import { minifySync } from 'vite'

/**
 * Returns an inline script for the page's head that calls `run`. This function cannot use anything else from its file. The script
 * must not vary between releases, since web servers may allow only inline scripts with a known hash.
 */
export const inline = (run: () => void) =>
  `<script>${minifySync('head.js', `(${run})()`, { compress: { target: ['chrome87', 'safari14'] } }).code}</script>`

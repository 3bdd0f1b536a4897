/*
 * Serves small SVG portraits, drawn on request from one of four colour sets instead of being read
 * from image files.
 */
import { Hono } from 'hono'

const looks = [
  { ground: '#dbe9f6', hair: '#3b2f2f', coat: '#3d8bd4' },
  { ground: '#f6e6d8', hair: '#1f2430', coat: '#d9822b' },
  { ground: '#dff0e6', hair: '#5a3e2b', coat: '#2e9e6b' },
  { ground: '#e9e2f4', hair: '#2b2b2b', coat: '#8a63c9' },
]

/** Drawn portraits of demo users. */
export const portraits = new Hono().get('/portraits/:name', (c) => {
  // parseInt reads the leading digits, so 2.svg gives the third look. Names without a leading
  // number, or with one outside 0 to 3, find nothing and end in a 404.
  const look = looks[parseInt(c.req.param('name'))]
  if (!look) return c.notFound()
  const { ground, hair, coat } = look
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<path d="M0 0h100v100H0z" fill="${ground}"/>
<path d="M14 100c0-24 16-36 36-36s36 12 36 36z" fill="${coat}"/>
<circle cx="50" cy="42" r="20" fill="#f2c9a6"/>
<path d="M29 42c-2-18 8-26 21-26s23 8 21 26c-4-8-9-11-21-12-12 1-17 4-21 12z" fill="${hair}"/></svg>`
  return c.body(picture, 200, { 'Content-Type': 'image/svg+xml' })
})

/*
 * Serves a generated style sheet in place of the one that Vant's icon component imports. Each
 * drawing below is an SVG path, which becomes a data address in a CSS variable, set by a class for
 * the icon's name. One shared rule uses that variable as a mask over a box filled with the text
 * colour, so icons follow the colour and font size of the text around them.
 */
import type { Plugin } from 'vite'

/**
 * A circle of radius 9 around the centre (12, 12), drawn as two half arcs from (12, 3) to (12, 21)
 * and back. It is closed, so icons can append further strokes that start with their own `M`.
 */
const circle = 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18z'
const photo = 'M4 5h16v14H4zM4 16l4.5-4.5 4 4 3-3 4.5 4.5M15.5 8.8v.1'
const cross = 'M6 6l12 12M18 6L6 18'
const star = 'M12 3.5l2.6 5.4 5.9.8-4.3 4.1 1.1 5.9L12 16.8l-5.3 2.9 1.1-5.9L3.5 9.7l5.9-.8z'

/** The icons of `<van-icon>`: line drawings in a view box of 24 × 24. */
const glyphs: Record<string, string> = {
  arrow: 'M9 5l7 7-7 7',
  exchange: 'M7 4L3 8l4 4M3 8h14M17 12l4 4-4 4M21 16H7',
  'arrow-left': 'M15 5l-7 7 7 7',
  'arrow-up': 'M5 15.5l7-7 7 7',
  'arrow-down': 'M5 8.5l7 7 7-7',
  bell: 'M12 4a5.5 5.5 0 0 0-5.5 5.5c0 4.5-2 6-2 7h15c0-1-2-2.5-2-7A5.5 5.5 0 0 0 12 4zM10 19.5h4',
  'calendar-o': 'M4 6h16v14H4zM4 10.5h16M8.5 3.5V8M15.5 3.5V8',
  checked: `${circle}M8 12.3l2.8 2.8L16 9.5`,
  clear: `${circle}M9 9l6 6M15 9l-6 6`,
  'clock-o': `${circle}M12 7v5.5l3.5 2`,
  close: `${circle}M9 9l6 6M15 9l-6 6`,
  'closed-eye': 'M3 10c2.2 3 5.3 4.5 9 4.5s6.8-1.5 9-4.5M12 14.5V18M6.5 13l-2 3M17.5 13l2 3',
  cross,
  'delete-o': 'M4.5 7h15M9.5 4h5M6.5 7l.8 13h9.4l.8-13M10.3 11v5M13.7 11v5',
  description: 'M6 3.5h8l4 4v13H6zM14 3.5v4h4M9 12h6M9 16h6',
  edit: 'M4.5 19.5h4L19 9l-4-4L4.5 15.5zM12.5 7.5l4 4',
  ellipsis: 'M5.5 11.3a.7.7 0 1 0 .1 0zM12 11.3a.7.7 0 1 0 .1 0zM18.5 11.3a.7.7 0 1 0 .1 0z',
  'eye-o': 'M2.5 12c5-7.7 14-7.7 19 0-5 7.7-14 7.7-19 0zM12 9.2a2.8 2.8 0 1 0 .1 0z',
  fail: cross,
  'filter-o': 'M4 5h16l-6 7.5V19l-4-2v-4.5z',
  'info-o': `${circle}M12 11.5V16M12 8v.1`,
  minus: 'M5 12h14',
  'phone-o': 'M5 4h4l1.5 4.5-2.3 1.7a12 12 0 0 0 5.6 5.6l1.7-2.3L20 15v4c0 .6-.4 1-1 1C11 20 4 13 4 5c0-.6.4-1 1-1z',
  photo,
  'photo-fail': photo,
  photograph: 'M4 8h3.5L9 5.5h6L16.5 8H20v11H4zM12 10a3.2 3.2 0 1 0 0 6.4 3.2 3.2 0 0 0 0-6.4z',
  plus: 'M12 5v14M5 12h14',
  'question-o': `${circle}M9.6 9.6a2.4 2.4 0 1 1 3.7 2c-.9.6-1.3 1.1-1.3 2M12 16.6v.1`,
  replay: 'M19.5 12a7.5 7.5 0 1 1-2.2-5.3L19.5 9M19.5 4.5V9H15',
  search: 'M11 4a7 7 0 1 0 0 14 7 7 0 0 0 0-14zM16.2 16.2L20.5 20.5',
  'setting-o': 'M4 7h9M17 7h3M15 5a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM4 17h3M11 17h9M9 15a2 2 0 1 0 0 4 2 2 0 0 0 0-4z',
  star,
  'star-o': star,
  success: 'M5 12.5l4.7 4.7L19.5 7.5',
  'user-o': 'M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM4.5 20c.6-3.6 3.5-5.5 7.5-5.5s6.9 1.9 7.5 5.5',
  'volume-o': 'M4 9.5h3.5L13 5v14l-5.5-4.5H4zM16.5 9.5a4 4 0 0 1 0 5',
  'warning-o': `${circle}M12 7.5V13M12 16.2v.1`,
}

/**
 * The address stands between single quotes in the sheet, and `encodeURIComponent` leaves these
 * unchanged, so they are encoded separately. It does encode the `#` of the colour, which would
 * otherwise start a fragment and cut off the drawing. Black is never seen: the mask uses only the
 * opacity of the strokes.
 */
const picture = (path: string) =>
  'data:image/svg+xml,' +
  encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="#000" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"><path d="${path}"/></svg>`,
  ).replace(/'/g, '%27')

/**
 * An icon without a drawing here shows the question mark, because `.van-icon` sets it as the
 * default. The rules for single names are no more specific than that one, so they must come after
 * it to win. For example, `minus` yields `.van-icon-minus` with a `--glyph` of its own. The
 * doubled backslash leaves one for CSS, which reads `\200b` as a zero-width space.
 */
const sheet = () => `
.van-icon {
  position: relative; display: inline-flex; align-items: center; justify-content: center; min-width: 1em;
  font-size: inherit; line-height: 1;
  --glyph: url('${picture(glyphs['question-o']!)}');
}
/* The invisible character centres the icon beside texts of any size. */
.van-icon::before {
  display: inline-flex; align-items: center; width: 1em; height: 1em; content: "\\200b"; line-height: 0; background: currentColor;
  -webkit-mask: var(--glyph) center / contain no-repeat; mask: var(--glyph) center / contain no-repeat;
}
.van-icon__image { display: block; width: 1em; height: 1em; object-fit: contain }
${Object.entries(glyphs)
  .map(([name, path]) => `.van-icon-${name} { --glyph: url('${picture(path)}') }`)
  .join('\n')}`

/** Replaces Vant's icon font, which is as large as the framework, with the icons above. */
export function vantGlyphs(): Plugin {
  return {
    name: 'vant-glyphs',
    enforce: 'pre',
    // The pattern has no end anchor, so an id with a query after `.css` matches as well. For any
    // other module this returns nothing, which leaves loading to the next plugin or to the
    // default.
    load(id) {
      if (/\/vant\/es\/icon\/index\.css/.test(id)) return sheet()
    },
  }
}

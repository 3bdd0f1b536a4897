/**
 * Turns an icon name into the SVG path data of a line drawing. The name is tested against the
 * patterns in `words` from top to bottom, the first hit gives a key of `drawings`, and that key
 * gives the path. Outlines that several drawings share are kept as constants, and each drawing
 * appends its own strokes to them. An appended part starts with an absolute `M`, so its position
 * does not depend on where the outline ended.
 */
const coin = 'M9.5 5a6 6 0 1 0 0 12 6 6 0 0 0 0-12zM7.5 9l2 2.5 2-2.5M9.5 11.5V14M7.5 12h4'
/**
 * Spans 6 to 18 across and 3.5 to 20.5 down, with the top right corner cut off. Marks for its
 * inside therefore start at about x = 9.
 */
const page = 'M6 3.5h8.5L18 7v13.5H6z'
/**
 * The flaps lean inwards but stop at x = 6.5 and 17.5, which leaves the middle open for the arrow
 * at x = 12.
 */
const crate = 'M4 9.5h16V20H4zM4 9.5L6.5 5M20 9.5L17.5 5'

/** Line drawings in a view box of 24 × 24. */
const drawings = {
  bars: 'M4 20h16M6.5 16.5v-4M12 16.5V5M17.5 16.5v-8',
  camera: 'M4 8h3.5L9 5.5h6L16.5 8H20v11H4zM12 10a3.2 3.2 0 1 0 0 6.4 3.2 3.2 0 0 0 0-6.4z',
  cart: 'M3.5 5H6l2.2 10h9.3L20 8H7M9.5 18.3a.7.7 0 1 0 .1 0zM16.5 18.3a.7.7 0 1 0 .1 0z',
  claim: `${coin}M15 18.5l2.2 2 3.8-4`,
  clock: 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM12 7.5V12l3 2',
  coinIn: `${coin}M20 20h-4v-4M21 15l-5 5`,
  coinOut: `${coin}M17 15h4v4M21 15l-5 5`,
  contract: `${page}M9 8.5h4M9 12h6M9 16.5c1-1.5 2-1.5 2.5 0s1.5 1 3.5-.5`,
  crateIn: `${crate}M12 3v11M9 11.5l3 3 3-3`,
  crateOut: `${crate}M12 14.5V3.5M9 6.5l3-3 3 3`,
  cup: 'M5 9h11v6a4 4 0 0 1-4 4H9a4 4 0 0 1-4-4zM16 10.5h1.5a2 2 0 0 1 0 4.5H16M8.5 3.5V6M12.5 3.5V6',
  exchange: 'M4 8.5h15M15.5 5L19 8.5 15.5 12M20 15.5H5M8.5 12L5 15.5 8.5 19',
  factory: 'M4 20V10l5 3v-3l5 3V5h5.5v15zM8 16.5h2M13 16.5h2',
  folder: 'M4 6h6l2 2.5h8V19H4zM4 12h16',
  invoice: `${page}M9 9l2 2.5L13 9M11 11.5V16M9 12.5h4`,
  ledger: 'M6 4h12v16H6zM9.5 4v16M12.5 8.5h3M12.5 12h3',
  lend: 'M13.5 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM13.5 6.5v3M4 14.5h3.5l3.5 2.2h5M4 20h9.5l6.5-4.5',
  more: 'M5.5 11.3a.7.7 0 1 0 .1 0zM12 11.3a.7.7 0 1 0 .1 0zM18.5 11.3a.7.7 0 1 0 .1 0z',
  note: `${page}M9 9h6M9 12.5h6M9 16h3.5`,
  people: 'M9 5a3.2 3.2 0 1 0 .1 0zM3 19c1-6.7 11-6.7 12 0M15.5 5.5a3 3 0 0 1 0 5.6M18 14.3c1.8.8 2.8 2.4 3 4.7',
  percent: 'M18 6L6 18M7.5 5.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM16.5 14.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4z',
  phone: 'M7.5 3.5h9v17h-9zM11 17.5h2',
  pie: 'M11 5a8 8 0 1 0 8 8h-8zM14.5 3.5v6h6a6 6 0 0 0-6-6z',
  product: 'M12 3.5l8 4.3v8.4l-8 4.3-8-4.3V7.8zM4 7.8l8 4.3 8-4.3M12 12.1v8.4',
  receipt: 'M6 3.5l2 1.5 2-1.5 2 1.5 2-1.5 2 1.5 2-1.5v17l-2-1.5-2 1.5-2-1.5-2 1.5-2-1.5-2 1.5zM9 10h6M9 14h4',
  repay: 'M8.5 4L5 7.5 8.5 11M5 7.5h9a5 5 0 0 1 0 11H7',
  settled: `${page}M9 13l2.2 2.2 4-4.4`,
  shield: 'M12 3.5l7 2.5v5.5c0 4.3-2.7 7.3-7 9-4.3-1.7-7-4.7-7-9V6zM9 12l2.2 2.2L15 10',
  stock: 'M4 20V9.5L12 4l8 5.5V20M7.5 20v-7h9v7M7.5 16.5h9',
  trend: 'M4 17l5-5 3.5 3L20 7M15.5 7H20v4.5',
  truck: 'M3 6.5h11V17H3zM14 10h3.5l3.5 3.5V17h-7M7 17a1.7 1.7 0 1 0 .1 0zM17.5 17a1.7 1.7 0 1 0 .1 0z',
  wallet: 'M4 7h14.5a1.5 1.5 0 0 1 1.5 1.5V19H4zM4 7l11-3.5V7M20 11.5h-4.5a1.7 1.7 0 0 0 0 3.4H20',
}

/**
 * Finds a drawing for the server's icon names, which are in pinyin. The first match counts, so specific words come first: a
 * purchase return is shown as a return.
 */
const words: [word: RegExp, drawing: keyof typeof drawings][] = [
  [/more|gengduo/, 'more'],
  [/xiangji/, 'camera'],
  [/tuihuo|tuikuan|tuiliao/, 'repay'],
  [/churuku|kucun-churu|kucunguanli|cangku|pandian/, 'stock'],
  [/ruku|shouliao/, 'crateIn'],
  [/chuku|lingliao/, 'crateOut'],
  [/jishi|gongzi|baogong|kaoqin/, 'clock'],
  [/diaobo|liushui|wanglaimingxi|zijinyuce/, 'exchange'],
  [/jiaofu|fahuo|wuliu|cheliang|jiaotong/, 'truck'],
  [/xinqian|hetong|dingdanzhihang/, 'contract'],
  [/huikuan/, 'claim'],
  [/jiekuan/, 'lend'],
  [/xiangmuyingshou|yushou/, 'wallet'],
  [/xiangmuyingfu/, 'note'],
  [/icon-yingshou/, 'settled'],
  [/liuru|yingshou|shoukuan|shouru/, 'coinIn'],
  [/liuchu|yingfu|fukuan|zhichu|yufu/, 'coinOut'],
  [/duowei|fenxi/, 'pie'],
  [/lirun|yingli|kfjk/, 'trend'],
  [/xiangshui|shuilv|shuifei/, 'percent'],
  [/yeji|baobiao|tongji/, 'bars'],
  [/fapiao|kaipiao/, 'invoice'],
  [/zongzhang|kemu|pingzheng|jizhang/, 'ledger'],
  [/zijin|zhanghu|yinhang/, 'wallet'],
  [/baoxiao|chailv/, 'receipt'],
  [/jilu|shenqing/, 'note'],
  [/baozheng|iconfontbao|yajin|baoxian/, 'shield'],
  [/caigou/, 'cart'],
  [/shengchan|jiagong|gongxu|zuzhuang|wuliaoqingdan|bom/, 'factory'],
  [/xiangmu|yusuan/, 'folder'],
  [/wanglai|kehu|gongyingshang|yuangong|bumen/, 'people'],
  [/chanpin|shangpin|wuliao/, 'product'],
  [/canyin|zhaodai|fuli/, 'cup'],
  [/tongxun|dianhua/, 'phone'],
  [/xiaoshou|dingdan/, 'contract'],
]

/**
 * Patterns match anywhere in the name and are case-sensitive. A new pattern must stand above any
 * shorter one that it contains: `churuku` also contains `ruku`, and gives `stock` rather than
 * `crateIn` only because of the order.
 */
export function drawing(name: string) {
  // Without a match, as for an empty name, `find` gives undefined and the drawing falls back to
  // `note`. The patterns must not get the `g` flag, since `test` would then remember its last
  // position between calls.
  return drawings[words.find(([word]) => word.test(name))?.[1] ?? 'note']
}

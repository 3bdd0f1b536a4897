import { REVIEWED } from '../../src/masterdata/records'
import { at, demoData, many, pick, startOf, withRole, type Company } from '../core'
import { addPartner } from './demo'
import { partners } from './partners'
import { products } from './products'

const words = ['恒泰', '瑞丰', '盛达', '宏远', '嘉禾', '华美', '鼎新', '金辉', '天成', '顺和', '永兴', '德润']
const trades = ['机械', '电子', '包装', '五金', '食品', '纺织', '建材', '化工', '物流', '科技']
const towns = ['杭州市萧山区', '宁波市北仑区', '苏州市吴中区', '无锡市惠山区', '温州市瓯海区', '上海市松江区', '东莞市长安镇']

/** Adds partners and products until there are `rows` of each, to try lists and pickers with the data of a busy company. */
export const fillUpTo = (rows: number, company: Company) => at(startOf(company), () => {
  const staff = withRole(company, 'xsry', 'cgry')
  const known = partners.of(company).length
  many(Math.max(rows - known, 0), (i) => {
    const town = towns[i % towns.length]
    const name = `${town.slice(0, 2)}${pick(words, i)}${pick(words, i + 31)}${trades[i % trades.length]}第${i + 1}有限公司`
    const { relatedId } = addPartner(company, pick(staff, i), known + i, `${name}|${(i % 3) + 1}|${town}工业大道 ${i + 1} 号|`)
    partners.get(company, relatedId).checkStatus = REVIEWED
  })
  const real = [...products.of(company)]
  many(Math.max(rows - real.length, 0), (i) => {
    const like = real[i % real.length]
    products.add(company, {
      ...like, serviceNo: `${like.serviceNo}-${i + 1}`, specification: `${like.specification}，第 ${i + 1} 款`, fieldIds: [],
    })
  })
})

/** Must run after all other demo data, whose documents should not use these partners and products. */
demoData((company) => fillUpTo(Number(process.env.DEMO_ROWS) || 0, company))

import { confirm } from '@/shell/notice'

/** Products with a bill of materials can be bought as they are, or as what they are made of. */
export const wantsMaterials = () =>
  confirm(
    '该合同产品有对应物料清单，要采购物料清单中的物料吗 ？（点击‘否’即采购产品本身，点击‘是’采购物料。）',
    { confirm: '是', cancel: '否' },
  )

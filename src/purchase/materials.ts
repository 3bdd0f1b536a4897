import { confirm } from '@/shell/notice'

/** Asks whether to buy the materials instead of the products. Only for products with a bill of materials. */
export const wantsMaterials = () =>
  confirm(
    '该合同产品有对应物料清单，要采购物料清单中的物料吗 ？（点击‘否’即采购产品本身，点击‘是’采购物料。）',
    { confirm: '是', cancel: '否' },
  )

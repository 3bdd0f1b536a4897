import type { PagedList } from '@/components/list/pagedList'
import { useTitleButton } from '@/shell/titleBar'
import { pickCategory } from './pick'
import type { Product } from './records'

/** The title-bar button of a product list, which leaves it the products of one category. */
export function useCategoryButton(list: PagedList<Product>) {
  async function choose() {
    const category = await pickCategory()
    if (category) list.search({ typeId: category.typeId })
  }
  useTitleButton({ text: '类别', onTap: choose })
  return choose
}

import { ref } from 'vue'
import type { PagedList } from '@/components/list/pagedList'
import { useTitleButton } from '@/shell/titleBar'
import { pickCategory } from './pick'
import type { Product } from './records'

/** Adds a title bar button that filters a product list by category, and then shows the name of that category. */
export function useCategoryButton(list: PagedList<Product>) {
  const shown = ref('类别')

  async function choose() {
    const category = await pickCategory()
    if (!category) return
    shown.value = category.typeName
    list.search({ typeId: category.typeId })
  }
  useTitleButton(() => ({ text: shown.value, onTap: choose }))
  return choose
}

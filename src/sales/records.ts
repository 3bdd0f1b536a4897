export interface ContractType {
  categoryId: number
  categoryName: string
}

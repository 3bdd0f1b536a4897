/** Kinds of stock-in and stock-out documents. */
export enum StockKind {
  PURCHASE = 1,
  SALE = 2,
  OTHER = 3,
  MATERIAL = 4,
  PRODUCT = 5,
  ASSEMBLY = 6,
  COST = 8,
}
export const { PURCHASE, SALE, OTHER, MATERIAL, PRODUCT, ASSEMBLY, COST } = StockKind

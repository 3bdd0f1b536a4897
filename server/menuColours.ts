/** Each area has one colour in all menus. */
export const menuColours = {
  toDo: '#d9822b',
  sales: '#3d8bd4',
  purchase: '#d9822b',
  expense: '#8a63c9',
  money: '#2b93a8',
  invoices: '#c85a78',
  goods: '#2e9e6b',
  records: '#3d8bd4',
  /** Functions that the phone app does not offer. */
  elsewhere: '#98a2ad',
}

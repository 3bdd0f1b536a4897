/** Shared functions and types of the business areas. */
export * from './balances'
export * from './claims'
export * from './clock'
export * from './debts'
export * from './lists'
export type { Right } from '../../src/shell/rightsTable'
export { approvable, type WorkflowInfo } from './approval'
export { docKindOf, numberOf, projectOf, titleOf } from './approval/documents'
export { concerns, maySee, refuseWithoutAccess } from './approval/readers'
export { deletable, refuseIfUsed } from './deletion'
export * from './demo'
export { attachments, type Attachment } from './files'
export {
  assignProject, book, booked, bookedBy, bookingDate, entries, expectedEntries, inflow, moneyInto, outflow,
  registerExpectedEntries, unbook, type Entry, type Kind, type NewEntry,
} from './ledger'
export { notify } from './messages'
export * from './money'
export * from './moneyDocuments'
export { nextNumber, ownNumber } from './numbering'
export { anyone, get, ownedBy, perform, post, reply, type Body, type Call, type Who } from './operations'
export {
  employee, employees, leads, matchesOwnerFilter, nameOf, optionOn, stockOn, withRole, type Company, type Employee,
} from './people'
export { refuse, withDocumentName } from './refusal'
export { demoData, newCompany, newId, table } from './store'
export * from './writeOffs'

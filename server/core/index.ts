/** What the business areas are written with. */
export * from './clock'
export * from './lists'
export { attachments, type Attachment } from './files'
export { anyone, get, perform, post, reply, type Body, type Call } from './operations'
export { employee, employees, nameOf, optionOn, withRole, type Company, type Employee } from './people'
export { refuse } from './refusal'
export { demoData, newCompany, newId, table } from './store'

/** What a row of a document's trail tells. */
export enum TrailStep {
  SUBMITTED = 1,
  COMMENT = 2,
  HANDED_OVER = 3,
  NOTE = 4,
  AGREED = 6,
  REJECTED = 7,
  /** Somebody still has to decide. */
  PENDING = 99,
}
export const { SUBMITTED, COMMENT, HANDED_OVER, NOTE, AGREED, REJECTED, PENDING } = TrailStep

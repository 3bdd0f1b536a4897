/** Kinds of entries in the approval trail of a document. */
export enum TrailStep {
  SUBMITTED = 1,
  COMMENT = 2,
  HANDED_OVER = 3,
  NOTE = 4,
  AGREED = 6,
  REJECTED = 7,
  /** The approver has not decided yet. */
  PENDING = 99,
}
export const { SUBMITTED, COMMENT, HANDED_OVER, NOTE, AGREED, REJECTED, PENDING } = TrailStep

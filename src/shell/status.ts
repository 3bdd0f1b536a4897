/** What a status means for the user; each meaning has one colour everywhere. */
export type StatusMeaning = 'waiting' | 'running' | 'done' | 'refused' | 'stopped'

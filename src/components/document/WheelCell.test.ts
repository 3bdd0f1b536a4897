/*
 * Changes the party of a cell while its choices are still loading, then checks whether they are
 * offered.
 */
import { expect, test } from 'vitest'
import { mount } from '@/shell/testing'
import WheelCell from './WheelCell.vue'

test.each([[7, true], [8, false]])('late choices of party 7 are shown if the current party is %s: %s', async (party, offered) => {
  let answer = () => {}
  // Choices carry the row's own party, so any left in the body by the first row cannot match the
  // second.
  const load = () =>
    new Promise((resolve) => (answer = () => resolve([{ text: `华东${party}`, value: 1 }])))
  const { host, props } = await mount(WheelCell, { label: '子账号', load, party: 7 })
  host.querySelector<HTMLElement>('.van-cell')!.click()
  props.party = party
  await new Promise((resolve) => setTimeout(resolve))
  answer()
  await new Promise((resolve) => setTimeout(resolve))
  expect(document.body.textContent.includes(`华东${party}`)).toBe(offered)
})

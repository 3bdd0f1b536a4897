/*
 * Mounts a section with a loader whose answers the test releases by hand, to control their order.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import DocSection from './DocSection.vue'
import { saves } from './send'

test('an open section reloads its rows after a save, and ignores late answers', async () => {
  const answers: ((rows: object[]) => void)[] = []
  const load = () => new Promise((resolve) => answers.push((data) => resolve({ status: 200, message: '', data })))
  const { host, props } = await mount(DocSection, { title: '开票情况', open: false, load }, () => '一张发票')
  saves.count++
  await nextTick()
  expect(answers).toHaveLength(0)

  props.open = true
  await nextTick()
  saves.count++
  await nextTick()
  // The reload after the save answers first with a row. The older, empty answer follows and must
  // not replace it.
  answers[1]!([{}])
  answers[0]!([])
  await new Promise((shown) => setTimeout(shown))
  expect(host.textContent).toContain('一张发票')
})

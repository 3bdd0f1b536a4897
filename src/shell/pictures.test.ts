/*
 * Checks that two simultaneous calls share one viewer and one layer, so a single close leaves none
 * open.
 */
import { expect, test } from 'vitest'
import { showPictures } from './pictures'
import { topLayer } from './visits'

test('one step back closes a picture that was tapped twice', async () => {
  await Promise.all([showPictures(['a.png']), showPictures(['a.png'])])
  await expect.poll(topLayer).toBeTruthy()
  topLayer()!.close()
  await expect.poll(topLayer).toBeUndefined()
})

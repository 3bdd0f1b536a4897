import { expect, test } from 'vitest'
import { showPictures } from './pictures'
import { topLayer } from './visits'

test('a picture that was tapped twice is gone after one step back', async () => {
  await Promise.all([showPictures(['a.png']), showPictures(['a.png'])])
  await expect.poll(topLayer).toBeTruthy()
  topLayer()!.close()
  await expect.poll(topLayer).toBeUndefined()
})

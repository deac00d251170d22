import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { i18n } from '../i18n/i18n'
import { render } from '../testing/render'
import { MediaPreviewPlayer } from './MediaPreviewPlayer'

await i18n.changeLanguage('en')
vi.stubGlobal('api', {
  mediaUrl: (path: string) => path,
  fs: { exists: async (path: string) => path !== '/gone.mp4' },
})

test.each([
  ['/phone.mov', 'error', "can't play the format"],
  ['/gone.mp4', 'error', 'no longer where it was'],
  // The browser found a sound that it can play, and no picture.
  ['/phone with sound.mov', 'loadedmetadata', "can't play the format"],
])('says why %s is not played', async (path, event, reason) => {
  const screen = await render(<MediaPreviewPlayer path={path} />)
  const video = screen.querySelector('video') as HTMLVideoElement
  Object.assign(video, { videoWidth: 0 })
  await act(async () => video.dispatchEvent(new Event(event)))
  expect(screen.textContent).toContain(reason)
  expect(screen.querySelector('video')).toBeNull()
})

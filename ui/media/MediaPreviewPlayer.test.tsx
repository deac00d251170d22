/*
 * Checks when a film or sound is replaced by a copy that the browser can play, and what is said
 * when there is none. A stubbed host keeps each request in `lent` until it is returned. The tests
 * then play the host's part: they report progress or a finished file through `tell`, or reject the
 * request through `fail`.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import type { ViewingCopy } from '../../common/media'
import { i18n } from '../i18n/i18n'
import { render } from '../testing/render'
import { AudioPlayButton } from './AudioPlayButton'
import { MediaPreviewPlayer } from './MediaPreviewPlayer'
import { needViewingCopy } from './viewingCopies'

await i18n.changeLanguage('en')

/** What the host was asked for and hasn't got back, by the paths of the films. */
const lent = new Map<string, { id: string; fail(error: Error): void }>()
/**
 * The handler registered last. An earlier one is overwritten and no longer hears anything.
 */
let tell: (copy: ViewingCopy) => void
vi.stubGlobal('api', {
  mediaUrl: (path: string) => path,
  fs: { exists: async (path: string) => path !== '/gone.mp4' },
  on(_: string, handler: typeof tell) {
    tell = handler
    return () => {}
  },
  // The promise for a copy never resolves, since success is told by an event; it can only be
  // rejected. A call on another channel counts as a return and removes the entry with its id.
  async invoke(channel: string, { id, path }: { id: string; path: string }) {
    if (channel === 'media:lend_copy') {
      return new Promise((_, fail) => lent.set(path, { id, fail }))
    }
    for (const [path, copy] of lent) if (copy.id === id) lent.delete(path)
  },
})

async function open(path: string) {
  const screen = await render(<MediaPreviewPlayer path={path} />)
  const find = () => screen.querySelector('video')
  return {
    screen,
    find,
    async say(event: string) {
      // A width of zero once the metadata is there is how a film without a playable picture looks.
      // For `error` it makes no difference to the outcome expected here.
      Object.assign(find() as HTMLVideoElement, { videoWidth: 0 })
      await act(async () => find()?.dispatchEvent(new Event(event)))
    },
  }
}

test.each([
  ['the browser knows nothing in it', 'error', "can't play the format"],
  ['the browser can play its sound, and no picture', 'loadedmetadata', 'is not a video'],
])('a copy is shown where %s', async (_, event, text) => {
  const path = `/${event}.mov`
  const { screen, find, say } = await open(path)
  // Opening alone asks for nothing; the request follows the first failure.
  expect(lent.size).toBe(0)
  await say(event)
  expect(find()).toBeNull()
  const { id = '' } = lent.get(path) ?? {}
  // 34.5 must appear as 34, so the percentage isn't rounded up.
  await act(async () => tell({ id, percent: 34.5 }))
  expect(screen.textContent).toContain('34 %')
  await act(async () => tell({ id, percent: 100, file: '/copy.mp4' }))
  expect(find()?.getAttribute('src')).toContain('/copy.mp4')
  // The same failure, now of the copy, ends in a message, as there is nothing further to fall back
  // on.
  await say(event)
  expect(screen.textContent).toContain(text)
})

test('it says that the file is gone', async () => {
  const { screen, say } = await open('/gone.mp4')
  await say('error')
  expect(screen.textContent).toContain('no longer where it was')
  // A missing file leaves no request with the host.
  expect(lent.size).toBe(0)
})

test.each([
  ['DISK_FULL', 'The drive is full'],
  [undefined, "can't play the format"],
])('it says why there is no copy: %s', async (reason, text) => {
  const { screen, say } = await open('/phone.mov')
  await say('error')
  // The test sets `name` and `reason` on a plain error. Without a reason, the general text about
  // the format is expected.
  const error = Object.assign(new Error(), { name: 'FfmpegError', reason })
  await act(async () => lent.get('/phone.mov')?.fail(error))
  expect(screen.textContent).toContain(text)
})

test('all who need a film share its copy, and the last one returns it', () => {
  const path = '/shared.mov'
  const [leave, leaveLast] = [needViewingCopy(path), needViewingCopy(path)]
  const asked = lent.get(path)
  leave()
  // Compares identity: a second request for the path would have put a new object into the map. It
  // also shows that the first to leave returns nothing.
  expect(lent.get(path)).toBe(asked)
  leaveLast()
  expect(lent.has(path)).toBe(false)
})

test('a sound plays as soon as there is a copy that the browser can play', async () => {
  const players = new Set<HTMLMediaElement>()
  // A `function` and not an arrow, as `this` is the element being played. That is how the test
  // gets hold of the player.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (
    this: HTMLMediaElement,
  ) {
    players.add(this)
  })
  const path = '/song.wma'
  const screen = await render(<AudioPlayButton path={path} />)
  const button = screen.querySelector('button')
  await act(async () => button?.click())
  const [player] = players
  expect(player?.src).toContain(path)
  expect(button?.title).toBe('')

  await act(async () => player?.dispatchEvent(new Event('error')))
  expect(button?.title).toContain('Preparing a copy to hear')
  const { id = '' } = lent.get(path) ?? {}
  await act(async () => tell({ id, percent: 100, file: '/copy.wav' }))
  // The same element goes on with the copy, without a second click.
  expect(player?.src).toContain('/copy.wav')
  expect(button?.title).toBe('')
  // This click stops the sound, and with that the copy goes back to the host.
  await act(async () => button?.click())
  expect(lent.has(path)).toBe(false)
})

/*
 * Tests the downloader by using the whole page as a user would, against a fake host that holds
 * files and queued answers. The first three tests cover looking up and paging, selecting a whole
 * channel, and downloading one video or several. Answers for the server are queued before the
 * press that asks for them, and some are held back to see what a late one does. The last two check
 * reading a channel's name and shortening numbers without any page.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { answerNext, answers, hostState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { openTool, PROJECT_DIR } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { fill } from '../../../testing/render'
import { parseChannelInput } from './channelNames'
import { formatCompactCount } from './formatCompactCount'

// The router loads them on demand, which may take longer than the tests wait.
await import('./TikTokDownloaderPage')
await import('../../../project/page/ProjectPage')

// The tests find buttons and messages by their English texts.
await i18n.changeLanguage('en')

const textOf = (selector: string) => document.querySelector(selector)?.textContent ?? ''
const screen = () => textOf('[data-slot=screen]')
/**
 * Only cards have a pressed button right under a list item, so the rows of the downloads panel are
 * left out.
 */
const cards = () =>
  [...document.querySelectorAll('li > [aria-pressed]')].map((card) =>
    card.getAttribute('aria-label'),
  )

async function lookUp(typed: string) {
  // The page may not be drawn yet after the tool is opened, so this waits for the field.
  await expect.poll(() => document.querySelector('#tiktok-username')).not.toBeNull()
  await fill(document.querySelector('#tiktok-username') as HTMLInputElement, typed)
  await press('Find channel')
}

/**
 * Ids count from 0 and titles from 1, so id "A1" belongs to the video titled "A 2". The checks
 * below rely on this.
 */
const page = (name: string, count: number, hasMore = false) => {
  const videos = Array.from({ length: count }, (_, index) => {
    return { id: `${name}${index}`, title: `${name} ${index + 1}`, playUrl: '/', duration: 1 }
  })
  return Response.json({ videos, cursor: '7', hasMore })
}

/**
 * The videos only. The channel itself is answered at the same address without the last part.
 */
const path = (name: string) => `/server/tiktok/user/${name}/videos`

test('only the channel that was looked up last is shown, with all of its videos', async () => {
  await openTool('tiktok-downloader')
  answerNext(path('first'), () => page('First', 20, true))
  await lookUp('@first')
  await expect.poll(cards).toHaveLength(20)

  // Takes the promise's resolve function out, so the test decides when the held answer arrives.
  let answerLate = () => {}
  const late = new Promise<void>((resolve) => {
    answerLate = resolve
  })
  answerNext(path('first'), async () => {
    await late
    return page('Late', 20)
  })
  await press('Next')
  await expect.poll(screen).toContain('Loading…')
  // Queued while the first channel's second page is still under way, so that the two requests
  // overlap.
  answerNext(path('second'), () => page('Second', 2, true))
  await lookUp('https://www.tiktok.com/@second?lang=en')
  await expect.poll(cards).toEqual(['Second 1', 'Second 2'])
  expect(textOf('form ~ [role=status]')).toMatch(/^Found @.+ videos/)
  // The first channel's answer comes in only now, and must not replace or add to what the second
  // one shows.
  await act(async () => answerLate())
  expect(cards()).toEqual(['Second 1', 'Second 2'])

  // A page that fails leaves the user on the current one, and pressing Next again retries it.
  answerNext(path('second'), () => new Response('', { status: 500 }))
  await press('Next')
  await expect.poll(screen).toContain('Could not reach the server.')
  expect(cards()).toEqual(['Second 1', 'Second 2'])
  // The 31 new videos don't fill up the first page of 2. They make a page of 30 and one of 1,
  // hence page 2 of 3.
  answerNext(path('second'), () => page('More', 31))
  await press('Next')
  await expect.poll(cards).toHaveLength(30)
  expect(screen()).toContain('Page 2 / 3')

  // This can't be read as a channel name. It counts as not found, and the former channel's cards
  // go too.
  await lookUp('two words')
  await expect.poll(screen).toContain('User not found.')
  expect(cards()).toEqual([])
})

/** The number of videos that can be downloaded. */
const selected = () => Number(/Download selected \((\d+)\)/.exec(screen())?.[1])
/**
 * The first button in a card is the selecting one, and its label is the name of the video.
 */
const marked = () =>
  [...document.querySelectorAll('li:has(> [aria-pressed])')]
    .filter(({ textContent }) => textContent?.includes('Downloaded'))
    .map((card) => card.querySelector('button')?.getAttribute('aria-label'))

test('all videos of a channel are selected, but for those that are here', async () => {
  const folder = `${PROJECT_DIR}/tiktok-downloads/whole`
  // The page looks at the folder again when the window gets the focus.
  const lookBack = () => act(async () => void dispatchEvent(new Event('focus')))
  const save = (name: string) => hostState.files.set(`${folder}/${name}`, { url: '', size: 1 })
  // The title in the file name differs on purpose: the video "A 2" must be recognised by its id A1
  // at the end.
  save('Another title-A1.mp4')
  // Writes the file as a real download would, so that the card can be marked as saved afterwards.
  answers['tiktok:download_start'] = async ({ jobId, savePath }) => {
    hostState.files.set(savePath, { url: '', size: 1 })
    return { jobId, savePath }
  }
  await openTool('tiktok-downloader')
  answerNext('/server/tiktok/user/whole', () => Response.json({ uniqueId: 'whole' }))
  answerNext(path('whole'), () => page('A', 30, true))
  await lookUp('whole')
  await expect.poll(marked).toEqual(['A 2'])

  let answer = (_: Response) => {}
  const late = new Promise<Response>((resolve) => {
    answer = resolve
  })
  answerNext(path('whole'), () => page('B', 30, true))
  answerNext(path('whole'), () => late)
  await press('Select all')
  await expect.poll(screen).toContain('Selecting the whole channel: 60 videos so far')
  // Two pages of 30 make 60 videos, less the one that is saved already.
  expect(selected()).toBe(59)
  await press('A 1')
  await press('Stop')
  // The page under way when the user stopped arrives, but nothing of it is selected: 59 less the
  // unselected "A 1" stays 58.
  await act(async () => answer(page('C', 30, true)))
  expect([selected(), screen().includes('so far')]).toEqual([58, false])

  answerNext(path('whole'), () => new Response('', { status: 500 }))
  await press('Select all')
  await expect.poll(screen).toContain("The rest of the channel didn't load.")
  // The late page was kept, so there are 90 videos, less the saved one. "A 1" is selected again,
  // and the failure takes nothing away.
  expect(selected()).toBe(89)
  // The next try goes on from where it failed and adds these 5, which makes 94.
  answerNext(path('whole'), () => page('D', 5))
  await press('Select all')
  await expect.poll(selected).toBe(94)
  expect(screen()).not.toContain("didn't load")

  await press('Clear')
  // A saved video is left out only when selecting all; it can still be picked by hand.
  await press('A 2')
  await press('A 1')
  await press('Download selected (2)')
  await press('Agree')
  await expect.poll(marked).toEqual(['A 1', 'A 2'])
  hostState.files.clear()
  await lookBack()
  await expect.poll(marked).toEqual([])
})

test('a single video leaves the selection as it is, which goes once it is downloaded', async () => {
  const start = vi.fn(async ({ jobId, savePath }) => ({ jobId, savePath }))
  answers['tiktok:download_start'] = start
  await openTool('tiktok-downloader')
  // A name with path parts in it must not lead out of the downloads folder. The check below
  // expects the folder __shop.
  answerNext('/server/tiktok/user/shop', () => Response.json({ uniqueId: '../shop' }))
  answerNext(path('shop'), () => page('Áo', 3))
  await lookUp('shop')
  // Selected last to first, to see that the downloads go by the order of the channel.
  await press('Áo 3')
  await press('Áo 1')
  await press('Download selected (1): Áo 2')
  await press('Agree')
  await press('Download selected (2)')
  await press('Agree')
  await expect.poll(screen).toContain('Use the 2 downloaded videos in:')
  expect(screen()).toContain('Download selected (0)')
  const folder = expect.stringMatching(/tiktok-downloads\/__shop\/Áo [123]-Áo[012].mp4$/)
  const saved = start.mock.calls.map(([{ savePath }]) => savePath)
  expect(saved).toEqual([folder, folder, folder])
  // The last eight characters are the id and ".mp4", so this cuts out the id. The single video,
  // asked for first, comes first, and then the two selected ones.
  expect(saved.map((each) => each.slice(-8, -4))).toEqual(['-Áo1', '-Áo0', '-Áo2'])
})

// Spaces around a name, capitals in the host and anything after the name are put up with. Another
// host, inner spaces or a missing name give null.
test.each([
  [' @shop.a ', 'shop.a'],
  ['shop_a', 'shop_a'],
  ['https://www.TikTok.com/@shop/video/12', 'shop'],
  ['tiktok.com/@shop#videos', 'shop'],
  ['https://example.com/@shop', null],
  ['two words', null],
  ['@', null],
  ['', null],
])('"%s" means the channel "%s"', (typed, name) => {
  expect(parseChannelInput(typed)).toBe(name)
})

test('large numbers are told in short', () => {
  // 999,960 would round to 1000.0K, so it has to move up to 1.0M.
  const told = [0, 999, 1000, 12_345, 999_960, 2_500_000].map(formatCompactCount)
  expect(told).toEqual(['0', '999', '1.0K', '12.3K', '1.0M', '2.5M'])
})

/*
 * Renders the sample app at a path and checks the frame around its screens: breadcrumbs, marked
 * sidebar entries, focus after a link, the offered screens and the team switch. The last two tests
 * make a screen or a part of the frame throw and check that the rest still stands. The language
 * and the signed-in account with its two teams are set once, before the tests run, and all tests
 * share them.
 */
import '../../gallery/fakeHost'
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { routesTo, SampleApp } from '../../gallery/SampleApp'
import { projects } from '../../gallery/sampleData'
import { i18n } from '../../i18n/i18n'
import type { SessionUser } from '../../online/account'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { signIn } from '../../testing/signIn'

await i18n.changeLanguage('en')

await signIn({
  teams: [
    { teamId: 't1', name: 'Shop', role: 'owner', isActive: true },
    { teamId: 't2', name: 'Studio', role: 'member', isActive: false },
  ],
})

const open = (path: string, screens?: string[], user: SessionUser | null = null) =>
  render(<SampleApp path={path} screens={screens} user={user} projects={projects} />)

/**
 * Searches the whole document, so that an open menu is found wherever it is mounted.
 */
const textsOf = (selector: string) =>
  Array.from(document.querySelectorAll(selector), (element) => element.textContent)

// Each row holds a path, the expected crumbs and the expected marked entries. For the project
// "gone" the id itself stands as the crumb, and nothing is marked.
test.each([
  ['/', ['Overview'], ['Overview']],
  ['/referrals', ['Overview', 'Collaborator'], ['Collaborator']],
  ['/google-drive', ['Overview', 'Google Drive'], []],
  ['/projects', ['Overview', 'Projects'], ['All projects']],
  [
    '/projects/p1/scene-workflow',
    ['Overview', 'Projects', 'Váy hoa mùa hè', 'Video Editing Workflow'],
    ['Video Editing'],
  ],
  ['/projects/gone/tiktok-downloader', ['Overview', 'Projects', 'gone', 'TikTok Downloader'], []],
])('%s says where the user is', async (path, crumbs, active) => {
  await open(path)
  // An item that shows only an ellipsis is no place name, so it is left out of the comparison.
  expect(textsOf('[data-slot=breadcrumbs] li').filter((text) => text !== '…')).toEqual(crumbs)
  expect(textsOf('[data-active=true]')).toEqual(active)
})

test.each(['a[data-href="/referrals"]', '[data-slot=screen]'])(
  'after a link the keyboard goes from %s on to the heading of the new screen',
  async (start) => {
    await open('/')
    document.querySelector<HTMLElement>(start)?.focus()
    // A scripted click does not move the focus, so the keyboard really starts from the element
    // focused above.
    await act(async () => document.querySelector<HTMLElement>('a[data-href="/referrals"]')?.click())
    await expect.poll(() => document.activeElement?.outerHTML).toMatch(/^<h1.*\/referrals/)
  },
)

test('only screens that exist are offered', async () => {
  await open('/', ['/', '/affiliate'])
  expect(textsOf('[data-sidebar=menu-button]')).toEqual(['Overview', 'Affiliate products'])
})

test('a member of two teams switches to the other in the account menu', async () => {
  await open('/', ['/'], { id: 'u1', name: 'Lan', email: '', image: null, createdAt: null })
  const pressPart = async (text: string) => {
    const isMeant = (element: Element) => element.textContent?.includes(text)
    // Looked up anew on each call, since the menu appears only after a press and may be redrawn
    // between the wait and the click.
    const find = () =>
      Array.from(document.querySelectorAll('button, [role=menuitem]')).find(isMeant)
    await expect.poll(find).toBeDefined()
    await act(async () => (find() as HTMLElement).click())
  }
  await pressPart('Lan')
  await pressPart('Studio')
  await pressPart('Lan')
  // The name and the text for screen readers run together without a space: "Studio" and "Owner".
  await expect.poll(() => textsOf('[role=menuitem][aria-current=true]')).toEqual(['StudioOwner'])
})

const title = vi.fn<() => string>()
const ShakyScreen = () => <h1>{title()}</h1>

test('a screen that fails leaves the frame, and is drawn anew when the user tries again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // Throws on every call, because React may render a failed component once more before it gives
  // the error to a boundary.
  title.mockImplementation(() => {
    throw new TypeError('no list')
  })
  const screens = routesTo(ShakyScreen, '/')
  await render(<SampleApp screens={screens} user={null} projects={projects} />)
  expect(textsOf('[data-slot=screen] h1')).toEqual(['This screen ran into a problem'])
  expect(textsOf('[data-active=true]')).toEqual(['Overview'])
  // The cause has to be gone before the press, or the new attempt would fail as well.
  title.mockReset().mockReturnValue('Sound')
  await press('Try again')
  await expect.poll(() => textsOf('[data-slot=screen] h1')).toEqual(['Sound'])
})

test('a part of the frame that fails leaves the others', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // An object in place of the text makes the part that draws the name throw.
  const name = {} as string
  await open('/', ['/'], { id: 'u1', name, email: '', image: null, createdAt: null })
  expect(textsOf('[data-slot=screen] h1')).toEqual(['/'])
  expect(textsOf('[data-sidebar=menu-button]')).toEqual(['Overview'])
})

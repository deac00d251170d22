import '../../gallery/fakeHost'
import { act } from 'react'
import { expect, test } from 'vitest'
import { SampleApp } from '../../gallery/SampleApp'
import { projects } from '../../gallery/sampleData'
import { i18n } from '../../i18n/i18n'
import type { SessionUser } from '../../online/account'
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

const textsOf = (selector: string) =>
  Array.from(document.querySelectorAll(selector), (element) => element.textContent)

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
  expect(textsOf('[aria-label=breadcrumb] li')).toEqual(crumbs)
  expect(textsOf('[data-active=true]')).toEqual(active)
})

test.each(['a[href="/referrals"]', '[data-slot=screen]'])(
  'after a link the keyboard goes from %s on to the heading of the new screen',
  async (start) => {
    await open('/')
    document.querySelector<HTMLElement>(start)?.focus()
    await act(async () => document.querySelector<HTMLElement>('a[href="/referrals"]')?.click())
    await expect.poll(() => document.activeElement?.outerHTML).toMatch(/^<h1.*\/referrals/)
  },
)

test('only screens that exist are offered', async () => {
  await open('/', ['/', '/affiliate'])
  expect(textsOf('[data-sidebar=menu-button]')).toEqual(['Overview', 'Affiliate products'])
})

test('a member of two teams switches to the other in the account menu', async () => {
  await open('/', ['/'], { id: 'u1', name: 'Lan', email: '', image: null, createdAt: null })
  const press = async (text: string) => {
    const isMeant = (element: Element) => element.textContent?.includes(text)
    const find = () =>
      Array.from(document.querySelectorAll('button, [role=menuitem]')).find(isMeant)
    await expect.poll(find).toBeDefined()
    await act(async () => (find() as HTMLElement).click())
  }
  await press('Lan')
  await press('Studio')
  await press('Lan')
  await expect.poll(() => textsOf('[role=menuitem][aria-current=true]')).toEqual(['StudioOwner'])
})

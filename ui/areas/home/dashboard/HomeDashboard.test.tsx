/*
 * Renders the app window for a signed-in user over a stubbed `api` and reads the overview from the
 * page. `open` sets up the stub before it signs in and renders, then waits for the heading, so
 * each test starts with the dashboard in place.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { SampleWindow } from '../../../gallery/SampleWindow'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'

// The tests compare English texts, so the language has to be set before the first render.
await i18n.changeLanguage('en')

async function open(updatedAt: number[], isUnread = false) {
  const projectList = updatedAt.map((time, index) => ({
    id: `p${index}`,
    name: `Project ${index}`,
    createdAt: 0,
    updatedAt: time,
  }))
  // Project 0 has no videos, project 6 has six: seven projects make 0 + 1 + … + 6 = 21 videos, and
  // twice as many voices, 42.
  const counts = projectList.map(({ id }, index) => ({ id, videos: index, voices: 2 * index }))
  vi.stubGlobal('api', {
    async invoke(channel: string) {
      // As `invoke` is async, this reaches the caller as a rejected promise, while the counts are
      // still answered.
      if (channel === 'list_projects' && isUnread) throw new Error('The list is damaged.')
      return channel === 'list_projects' ? projectList : counts
    },
    on: () => () => {},
    win: { isMaximized: async () => false, onResized: () => () => {} },
  })
  await signIn()
  const page = await render(
    <QueryClientProvider client={new QueryClient()}>
      <SampleWindow state="ready" />
    </QueryClientProvider>,
  )
  await expect.poll(() => page.querySelector('h1')?.textContent).toBe('Overview')
  return page
}

test('sums up all projects and lists the five that were worked on last', async () => {
  const page = await open([10, 70, 30, 70, 50, 60, 40])
  await expect.poll(() => page.textContent).toContain('7Projects21Videos made42Voices made')
  const rows = Array.from(page.querySelectorAll('tbody tr'), (row) => [
    row.querySelector('td')?.textContent,
    row.querySelector('a')?.getAttribute('data-href'),
  ])
  const link = (id: number) => `/projects/p${id}/video-workflow`
  // The times 70, 70, 60, 50 and 40 belong to projects 1, 3, 5, 4 and 6. The two equal ones keep
  // the order of the list; 30 and 10 are left out.
  expect(rows).toEqual([1, 3, 5, 4, 6].map((id) => [`Project ${id}`, link(id)]))
})

test('without a project, the next step is to create one', async () => {
  const page = await open([])
  expect(page.querySelector('section a')?.getAttribute('data-href')).toBe('/projects?create=true')
})

test('a list that could not be read is not taken for an empty one', async () => {
  expect((await open([], true)).querySelector('section a')).toBeNull()
})

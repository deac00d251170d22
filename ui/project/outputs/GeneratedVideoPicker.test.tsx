import { createMemoryHistory, createRoute } from '@tanstack/react-router'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ProjectFile } from '../../../common/projects'
import { answers, hostState } from '../../gallery/fakeHost'
import { SampleApp } from '../../gallery/SampleApp'
import { projects } from '../../gallery/sampleData'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import type { OutputSource } from '../area'
import { GeneratedVideoPicker } from './GeneratedVideoPicker'

await i18n.changeLanguage('en')

const outputs = [
  '/p/edited-videos/a/2.mp4',
  '/p/videos/video_1.mp4',
  '/p/edited-videos-old/3.mp4',
].map((path): ProjectFile => ({ name: path, path, file_type: 'video', size: 1, modified_at: 0 }))
beforeEach(() => {
  hostState.files.set('/p', { url: '', size: 0 })
  answers.list_project_files = () => ({ inputs: [], outputs })
})

const onAdd = vi.fn()
function Picker({ sources }: { sources: OutputSource[] }) {
  const [open, setOpen] = useState(true)
  const [added, setAdded] = useState<string[]>([])
  const add = (path: string) => {
    onAdd(path)
    setAdded([path])
  }
  return (
    <GeneratedVideoPicker
      {...{ sources, open }}
      projectDir="/p"
      addedPaths={added}
      onAdd={add}
      onOpenChange={setOpen}
    />
  )
}

async function open(sources: OutputSource[], otherTools: string[] = []) {
  const history = createMemoryHistory({ initialEntries: ['/projects/p1/pool'] })
  await render(
    <SampleApp
      history={history}
      user={null}
      projects={projects}
      screens={(frame) =>
        ['pool', ...otherTools].map((tool) =>
          createRoute({
            getParentRoute: () => frame,
            path: `/projects/$projectId/${tool}`,
            component: () => tool === 'pool' && <Picker sources={sources} />,
          }),
        )
      }
    />,
  )
  return history
}

const dialog = () => document.querySelector('[data-slot=dialog-popup]')
const names = () =>
  [...(dialog()?.querySelectorAll('li [title]') ?? [])].map((name) => name.textContent)

test('offers the videos of a source, each once', async () => {
  await open(['edited', 'batch'])
  await expect.poll(names).toEqual(['/p/edited-videos/a/2.mp4'])
  await press('Select')
  expect(onAdd.mock.calls).toEqual([['/p/edited-videos/a/2.mp4']])
  expect(dialog()?.querySelector('li button:disabled')?.textContent).toBe('Selected')
  await press('Batch videos')
  expect(names()).toEqual(['/p/videos/video_1.mp4'])
})

test('leads to the tool that would make videos, if there is one', async () => {
  const history = await open(['titled', 'edited'], ['title-workflow'])
  await expect.poll(() => dialog()?.textContent).toContain('No videos with titles yet.')
  await press('Open Title video workflow')
  expect(history.location.pathname).toBe('/projects/p1/title-workflow')
  await expect.poll(dialog).toBeNull()
})

test('a folder out of reach is not taken for an empty one', async () => {
  hostState.files.clear()
  answers.list_project_files = () => ({ inputs: [], outputs: [] })
  await open(['edited'])
  await expect.poll(() => dialog()?.textContent).toContain('could not be read')
  hostState.files.set('/p', { url: '', size: 0 })
  await press('Try again')
  await expect.poll(() => dialog()?.textContent).toContain('No edited videos yet.')
  expect(dialog()?.querySelector('button svg.lucide-square-scissors')).toBeNull()
})

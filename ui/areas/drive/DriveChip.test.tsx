import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act } from 'react'
import { expect, test } from 'vitest'
import { answers, hostState } from '../../gallery/fakeHost'
import { i18n } from '../../i18n/i18n'
import { render } from '../../testing/render'
import { signIn } from '../../testing/signIn'
import { DriveChip, DriveOnlyHere } from './DriveChip'
import { setDriveAutoBackup } from './work/autoBackup'
import { enqueueDriveUploads, markDone } from './work/uploadQueue'

await i18n.changeLanguage('en')

const video = (name: string, size: number) => ({
  name,
  size,
  path: `/shop/videos/${name}`,
  file_type: 'video' as const,
  modified_at: 0,
})
const uploaded = ({ name, size }: { name: string; size: number }) => ({
  id: name,
  file_name: name,
  size_bytes: size,
  status: 'uploaded',
  error: null,
  created_at: 0,
  source_key: name,
  drive_file_id: name,
})

test('a project only counts as backed up when all of its videos are', async () => {
  const videos = [video('1.mp4', 7), video('2.mp4', 7), video('3.mp4', 7)]
  answers.get_project_dir = () => '/shop'
  answers.list_project_files = () => ({ inputs: [], outputs: videos })
  hostState.files.set('/shop', { url: '', size: 0 })
  const { state } = await signIn({
    driveAccount: { email: '', needsReconnect: false },
    driveItems: [uploaded(video('1.mp4', 7)), uploaded(video('2.mp4', 8))],
  })
  setDriveAutoBackup(true)
  await render(
    <QueryClientProvider client={new QueryClient()}>
      <DriveChip projectId="p" />
      <DriveOnlyHere projectId="p" />
    </QueryClientProvider>,
  )
  const shown = () => document.body.textContent
  const onlyNew = 'New videos get a trial copy. 2 older videos have none.'
  await expect.poll(shown).toBe(onlyNew)

  await act(async () => void enqueueDriveUploads(['/shop/videos/2.mp4']))
  state.driveItems = videos.map(uploaded)
  expect(shown()).toBe(onlyNew)
  await act(async () => markDone('/shop/videos/2.mp4'))
  await expect.poll(shown).toBe('Trial backup')

  await act(async () => setDriveAutoBackup(false))
  expect(shown()).toBe('')
})

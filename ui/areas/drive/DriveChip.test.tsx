/*
 * Mounts both notices about a project's backup on a fake host and takes them through its stages:
 * files without a copy, a press on the button, everything copied, and the backup switched off. The
 * fake answers are replaced between the steps, so the steps depend on their order. Both notices
 * write into the same body, so an exact match of its text also proves that the other notice shows
 * nothing.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act } from 'react'
import { expect, test } from 'vitest'
import { answers, hostState } from '../../gallery/fakeHost'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { signIn } from '../../testing/signIn'
import { DriveChip, DriveOnlyHere } from './DriveChip'
import { setDriveAutoBackup } from './work/autoBackup'
import { clearUploads, enqueueDriveUploads, getDriveUploadQueue } from './work/uploadQueue'

await i18n.changeLanguage('en')

const video = (name: string, size: number) => ({
  name,
  size,
  path: `/shop/videos/${name}`,
  file_type: 'video' as const,
  modified_at: 0,
})
/**
 * The size goes into the record, so `uploaded(video('2.mp4', 8))` stands for a copy whose size
 * differs from the 7 bytes of the project's file.
 */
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

test('what is only on this computer is backed up when the user presses there, and not before', async () => {
  const videos = [video('1.mp4', 7), video('2.mp4', 7), video('3.mp4', 7)]
  const voice = {
    ...video('voice.wav', 9),
    path: '/shop/voices/voice.wav',
    file_type: 'audio' as const,
  }
  answers.get_project_dir = () => '/shop'
  answers.list_project_files = () => {
    // Queued within the answer, so 4.mp4 is already in the queue when the list that names it
    // arrives, and it is not counted as lacking a copy.
    const next = video('4.mp4', 7)
    enqueueDriveUploads([next.path]) // a batch goes on meanwhile
    return { inputs: [], outputs: [...videos, next, voice] }
  }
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
  // 1.mp4 has a record with its size of 7. 2.mp4 has one with 8, and 3.mp4 and voice.wav have
  // none, which makes two videos and one voiceover.
  const onlyNew = 'New files get a trial copy. Without one: 2 videos, 1 voiceover.'
  await expect.poll(shown).toBe(`${onlyNew}Make trial copies`)
  answers.list_project_files = () => ({ inputs: [], outputs: [...videos, voice] })
  await act(async () => clearUploads())
  // An empty queue here shows that displaying the notice has queued none of the files it counts.
  expect(getDriveUploadQueue()).toEqual([])

  let finish = () => {}
  // Stays unanswered until `finish` rejects it, so the queue can be looked at while the backup is
  // held up.
  answers['drive:source_key'] = () =>
    new Promise((_, reject) => {
      finish = () => reject(new Error('ENOENT'))
    })
  await press('Make trial copies')
  const paths = ['/shop/videos/2.mp4', '/shop/videos/3.mp4', '/shop/voices/voice.wav']
  expect(getDriveUploadQueue().map(({ path }) => path)).toEqual(paths)
  state.driveItems = [...videos, voice].map(uploaded)
  expect(shown()).toContain(onlyNew)
  await act(async () => {
    clearUploads()
    finish()
  })
  await expect.poll(shown).toBe('Trial backup')

  await act(async () => setDriveAutoBackup(false))
  expect(shown()).toBe('')
})

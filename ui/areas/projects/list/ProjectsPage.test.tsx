/*
 * Runs the page inside the sample app, with the app's own routes and a host whose answers are
 * plain functions, and checks what a user sees when projects are created, opened, renamed and
 * removed. The tests press controls by their English labels and mostly poll for the outcome, since
 * answers and navigation arrive later. To make the host refuse or keep silent, a test swaps one
 * entry of answers; the entries are shared by all tests, so a swap through answerWith is undone
 * when its test ends.
 */
import { createMemoryHistory } from '@tanstack/react-router'
import { act } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { UploadPlanEntry } from '../../../../common/tiktok'
import { areaRoutes } from '../../../app/routes'
import { answers, hostState } from '../../../gallery/fakeHost'
import { SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { Toaster } from '../../../kit/overlays/Toaster'
import { press } from '../../../testing/press'
import { fill, render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'

// The router loads them on demand, which may take longer than the tests wait.
await import('./ProjectsPage')
await import('../../../project/page/ProjectPage')

await i18n.changeLanguage('en')

// Stored values and the host's projects outlive a test, so both are reset before the next one.
beforeEach(async () => {
  localStorage.clear()
  hostState.projects = projects
  await signIn()
})

async function open(path = '/projects') {
  const history = createMemoryHistory({ initialEntries: [path] })
  await render(
    <>
      <SampleApp history={history} screens={areaRoutes} user={null} projects={projects} />
      <Toaster />
    </>,
  )
  return history
}

/** Changes what the host answers, until the test ends or calls what this returns. */
function answerWith(channel: keyof typeof answers, answer: () => Promise<never>) {
  // Kept so that the usual answer can be put back. Ending early and once more at the test's end is
  // fine, as both put back the same function.
  const usual = answers[channel]
  const end = () => void Object.assign(answers, { [channel]: usual })
  Object.assign(answers, { [channel]: answer })
  onTestFinished(end)
  return end
}

const refuse = (channel: keyof typeof answers, name: string, reason?: string) =>
  answerWith(channel, async () => {
    // The page chooses its text by name and reason, not by the message.
    throw Object.assign(new Error('refused'), { name, reason })
  })

const textOf = (selector: string) => document.querySelector(selector)?.textContent ?? null
const dialog = '[data-slot=dialog-popup]'
const nameField = () => document.querySelector(`${dialog} input`) as HTMLInputElement

test('what was typed survives a refusal, and another project opens without it', async () => {
  const history = await open()
  await press('Create New Project')
  await fill(nameField(), 'Summer')
  // The name passes the page's own check, so the refusal can only come from the host.
  refuse('create_project', 'InvalidInputError', 'folderExists')
  await press('Create')
  await expect.poll(() => textOf(`${dialog} [role=alert]`)).toContain('a folder with this name')
  expect(nameField().value).toBe('Summer')

  await press('Cancel')
  await press('Son dưỡng')
  await expect.poll(() => history.location.pathname).toBe('/projects/p3/video-workflow')
  expect(textOf(dialog)).toBeNull()
})

test('a project is created once, however often the key is pressed', async () => {
  const history = await open('/projects?create=true')
  await expect.poll(() => history.location.href).toBe('/projects') // asked for only once
  const create = vi.spyOn(answers, 'create_project')
  const { form } = nameField()
  // Two submits with a turn of the event loop between them. requestSubmit() goes past the button,
  // so the button's loading state can not be what stops the second.
  await act(async () => {
    form?.requestSubmit()
    await new Promise((resolve) => setTimeout(resolve))
    form?.requestSubmit()
  })
  // The dots stand for the slashes, and the id between them begins with "new-".
  await expect.poll(() => history.location.pathname).toMatch(/^.projects.new-.*.video-workflow$/)
  expect(create).toHaveBeenCalledOnce()
})

test('a second press opens no second dialog for the folder', async () => {
  await open()
  // A promise that never settles keeps the folder dialog open for the rest of the test.
  const dialogs = vi.spyOn(api.dialog, 'open').mockReturnValue(new Promise(() => {}))
  await press('Create New Project')
  await press('Change')
  await expect.poll(() => textOf(`${dialog} [aria-busy=true]`)).toBe('Change')
  await press('Change')
  expect(dialogs).toHaveBeenCalledOnce()
})

test('whoever removes a project learns that its videos will not be posted', async () => {
  const list = vi.spyOn(answers as Required<typeof answers>, 'tiktok:plan_list')
  list.mockReturnValue([{ projectId: 'p3' }] as UploadPlanEntry[])
  await open()
  await press('Actions: Son dưỡng')
  await press('Delete')
  await expect.poll(() => textOf('[role=alertdialog]')).toContain("won't be posted")
  list.mockRestore()
})

test('a project that leaves the list keeps its files', async () => {
  await open()
  const remove = vi.spyOn(answers as Required<typeof answers>, 'delete_project')
  await press('Actions: Son dưỡng')
  await press('Delete')
  await press('Remove from list')
  expect(remove).toHaveBeenCalledWith({ projectId: 'p3', deleteFiles: false })
  remove.mockRestore()
})

test('a project that could not be opened can be tried again', async () => {
  const history = await open()
  const end = refuse('get_project_dir', 'SilentFolderError')
  await press('Son dưỡng')
  await expect
    .poll(() => textOf('[data-sonner-toast]'))
    .toContain('"Son dưỡng" could not be opened')
  expect(history.location.pathname).toBe('/projects')
  // The host answers as usual again, so the second press takes the same way and gets through.
  end()
  await press('Son dưỡng')
  await expect.poll(() => history.location.pathname).toBe('/projects/p3/video-workflow')
})

test('a project that must wait for another to be created says that it opens', async () => {
  await open()
  // The creation never ends, so opening p3 has to wait behind it; cancelling closes the dialog
  // only.
  answerWith('create_project', () => new Promise(() => {}))
  await press('Create New Project')
  await press('Create')
  await press('Cancel')
  await press('Son dưỡng')
  expect(textOf('table [aria-busy=true]')).toBe('Son dưỡng')
})

test('a project with paths of an earlier version opens in the page that reads them anew', async () => {
  // Mocked, because a real reload would end the test page.
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  localStorage.setItem('voices', '"/home/lan/Videos/Son dưỡng/voice/a.wav"')
  await open()
  await press('Son dưỡng')
  await expect.poll(() => reload).toHaveBeenCalled()
  expect(location.pathname).toBe('/projects/p3')
})

test('a project can be renamed while it is still opening', async () => {
  await open()
  answerWith('get_project_dir', () => new Promise(() => {}))
  await press('Son dưỡng')
  await press('Actions: Son dưỡng')
  await press('Rename')
  // Differs from the present name only in case, which is no duplicate, since a project is not
  // compared with itself.
  await fill(nameField(), 'SON DƯỠNG')
  await press('Rename')
  await press('Actions: SON DƯỠNG')
})

test('a list that could not be read is not shown as empty, and can be read again', async () => {
  await open()
  // Refused only after the first list is shown: removing the project then makes the app load the
  // list again, and that reading fails.
  const end = refuse('list_projects', 'IoError')
  await press('Actions: Son dưỡng')
  await press('Delete')
  await press('Remove from list')
  await expect.poll(() => textOf('[role=alert]')).toContain('could not be read')
  end()
  await press('Read again')
  await press('Giày chạy bộ')
})

/*
 * Tests the soft changes switch against a fake host, with a real project's work running behind it.
 * Each test opens the project first, then draws the field and waits for what the user would see.
 */
import { act } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { answers } from '../../../gallery/fakeHost'
import { failure } from '../../../gallery/fakeTasks'
import { i18n } from '../../../i18n/i18n'
import { fetchPublicModel } from '../../../media/publicModels'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { resetSceneHost, sceneAnswers, sceneHost } from '../gallery/fakeSceneHost'
import { sceneWork } from '../work/sceneWork'
import { SoftChangesField } from './SoftChangesField'

// The tests look for English texts, so the language must be set before anything is drawn.
await i18n.changeLanguage('en')

async function openProject() {
  Object.assign(answers, sceneAnswers)
  resetSceneHost()
  const project = { id: 'p1', dir: '/shop' }
  // What keepWorking returns is run when the test ends, so the work does not reach into the next
  // one.
  onTestFinished(keepWorking(await startWork([sceneWork], project), () => {}))
}

test('soft changes are looked for once their model is here, and stay chosen with the project', async () => {
  await openProject()
  const isChosen = () => workIn('/shop', sceneWork)?.state.get().softChanges
  const page = await render(<SoftChangesField />)
  // Finds the switch just when it is enabled, which it is not until the model's state is known.
  const control = () => page.querySelector<HTMLElement>('[role=switch]:not([data-disabled])')
  await expect.poll(control).toBeTruthy()
  const choose = () => act(async () => control()?.click())

  // Without the model the first press brings up the offer and leaves the setting off.
  await choose()
  expect(isChosen()).toBe(false)
  await press('Download it (30 MB)')
  await expect.poll(isChosen).toBe(true)
  expect(page.textContent).not.toContain('Download')
  await expect.poll(() => sceneHost.draft).toMatchObject({ softChanges: true })

  await choose()
  expect(isChosen()).toBe(false)
})

test('a download that failed while the settings were closed says so when they open', async () => {
  await openProject()
  // Must be in place before the fetch below, which fails before the field is drawn.
  answers['models:fetch'] = () => Promise.reject(failure('AssetDownloadFailed', 'offline'))
  await fetchPublicModel('softCuts')
  const page = await render(<SoftChangesField />)
  await expect.poll(() => page.querySelector('[role=alert]')?.textContent).toContain('connection')
})

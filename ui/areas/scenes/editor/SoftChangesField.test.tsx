import { act } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { answers } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { resetSceneHost, sceneAnswers, sceneHost } from '../gallery/fakeSceneHost'
import { sceneWork } from '../work/sceneWork'
import { SoftChangesField } from './SoftChangesField'

await i18n.changeLanguage('en')

test('soft changes are looked for once their model is here, and stay chosen with the project', async () => {
  Object.assign(answers, sceneAnswers)
  resetSceneHost()
  const project = { id: 'p1', dir: '/shop' }
  onTestFinished(keepWorking(await startWork([sceneWork], project), () => {}))
  const isChosen = () => workIn('/shop', sceneWork)?.state.get().softChanges
  const page = await render(<SoftChangesField />)
  const control = () => page.querySelector<HTMLElement>('[role=switch]:not([data-disabled])')
  await expect.poll(control).toBeTruthy()
  const choose = () => act(async () => control()?.click())

  await choose()
  expect(isChosen()).toBe(false)
  await press('Download it (30 MB)')
  await expect.poll(isChosen).toBe(true)
  expect(page.textContent).not.toContain('Download')
  await expect.poll(() => sceneHost.draft).toMatchObject({ softChanges: true })

  await choose()
  expect(isChosen()).toBe(false)
})

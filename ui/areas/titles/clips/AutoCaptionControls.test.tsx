/*
 * Runs the subtitle download against a fake host and checks that captions still reach the project
 * if it was closed and opened again in between.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { PublicModelState } from '../../../../common/publicModels'
import { answers, hostState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { resetTitleHost, titleAnswers, titleHost } from '../gallery/fakeTitleHost'
import { titleWork } from '../work/titleWork'
import { AutoCaptionControls } from './AutoCaptionControls'

await i18n.changeLanguage('en')

test('subtitles come after their download, also when the project was closed and opened meanwhile', async () => {
  // Takes the promise's `resolve` out, so the test decides when the download ends.
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve
  })
  // 70 × 1024² bytes is what the button below shows as 70 MB.
  const missing: PublicModelState = { status: 'missing', bytes: 70 * 1024 ** 2 }
  Object.assign(answers, titleAnswers, {
    'models:state': () => missing,
    'models:fetch': () => arrival,
  })
  resetTitleHost()
  const video = { id: 'a', path: '/a.mp4', content: {}, contentEdited: false }
  hostState.files.set('/a.mp4', { url: '', size: 1 })
  Object.assign(titleHost, {
    knowsWords: false,
    segments: [{ text: 'xin chào', startSec: 0, endSec: 1 }],
    drafts: { title: JSON.stringify({ version: 1, videos: [video] }) },
  })
  const open = async () =>
    keepWorking(await startWork([titleWork], { id: 'p1', dir: '/shop' }), () => {})

  const close = await open()
  await render(<AutoCaptionControls />)
  await press('Download auto subtitles (70 MB)')
  // The order matters: the download starts in the first opening and ends only after the second, so
  // captions have to land in work that didn't exist at the click.
  close()
  onTestFinished(await open())
  arrive()
  // Looks the work up anew on each poll. The expected capital comes from the captions, which raise
  // the first letter of what was heard.
  const texts = () => workIn('/shop', titleWork)?.state.get().videos[0]?.texts
  await expect.poll(texts).toMatchObject([{ text: 'Xin chào' }])
})

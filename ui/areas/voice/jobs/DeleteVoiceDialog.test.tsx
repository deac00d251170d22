/*
 * Checks what the delete dialog says is lost, depending on the state of the job and on whether
 * credits are counted. The text is read from the alertdialog in the document, not from what render
 * returns.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { sampleJob } from '../gallery/SampleVoices'
import { DeleteVoiceDialog } from './DeleteVoiceDialog'

await i18n.changeLanguage('en')

test.each([
  [{ localPath: '/voices/a.wav' }, 'You can restore it from there'],
  [{ status: 'processing' }, "you won't get it any more"],
  [{ downloadUrl: 'link' }, "you won't get it any more"],
  [{ status: 'failed' }, 'This voice has no file'],
] as const)('only a file can be restored: %o', async (state, text) => {
  // sampleJob makes a completed job, so the downloadUrl case is a finished voice that isn't saved
  // yet.
  const job = sampleJob('a', state)
  await render(<DeleteVoiceDialog job={job} onConfirm={() => {}} onCancel={() => {}} />)
  expect(document.querySelector('[role=alertdialog]')?.textContent).toContain(text)
})

test.each([false, true])(
  'credits are only spoken of where they are counted: %s',
  async (isFree) => {
    const job = sampleJob('a', { status: 'processing' })
    await render(
      <DeleteVoiceDialog job={job} isFree={isFree} onConfirm={() => {}} onCancel={() => {}} />,
    )
    const text = document.querySelector('[role=alertdialog]')?.textContent
    // Without a dialog the left side is undefined, which equals neither true nor false, so both
    // cases would fail.
    expect(text?.includes('credits')).toBe(!isFree)
  },
)

/*
 * Checks that a first try that fails shows its problem and leaves the dialog open, and that a
 * second one that succeeds closes it. The action is a mock, so only the dialog's own handling is
 * tested.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { queryClient } from '../../../client/queryClient'
import { i18n } from '../../../i18n/i18n'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { SampleVoices, sampleJob, sampleStore } from '../gallery/SampleVoices'
import { SaveVoiceDialog } from './SaveVoiceDialog'

await i18n.changeLanguage('en')

test('a designed voice is kept under a name that tells what it is like', async () => {
  // A message key counts as a problem; the null that follows means the voice was kept.
  const handleKeepVoice = vi.fn().mockResolvedValueOnce('voice.clone.audioTooShort')
  handleKeepVoice.mockResolvedValueOnce(null)
  const onClose = vi.fn()
  const job = sampleJob('1', {})
  const store = sampleStore({ design: { gender: 'female', age: 'elderly', pitch: 'low' } })
  await render(
    <QueryClientProvider client={queryClient}>
      <SampleVoices store={store} actions={{ handleKeepVoice }}>
        <SaveVoiceDialog job={job} open onClose={onClose} />
      </SampleVoices>
    </QueryClientProvider>,
  )
  await press('Save voice')
  const problem = () => document.querySelector('[role=dialog] [role=alert]')?.textContent
  await expect.poll(problem).toBe('Clip shorter than 8 seconds')
  expect(onClose).not.toHaveBeenCalled()
  await press('Save voice')
  await expect.poll(() => onClose).toHaveBeenCalledOnce()
  // The pitch is in the design but not in the name, and the age has lost its bracket.
  expect(handleKeepVoice).toHaveBeenLastCalledWith(job, 'Female · Elderly')
})

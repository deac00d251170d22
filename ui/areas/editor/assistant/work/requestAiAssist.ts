import {
  type AiAssistRequest,
  aiAssistResponse,
  LONGEST_ANSWER_MS,
} from '../../../../../common/assistant'
import { describeError } from '../../../../client/logging'
import { i18n } from '../../../../i18n/i18n'
import { fetchServiceJson, RefusedError } from '../../../../online/serviceRequest'

/** The service gives up on a language model first, and can still say so. */
const LONGEST_WAIT_MS = LONGEST_ANSWER_MS + 30_000

/** Why the assistant has done nothing, for the user. */
export const reasonOf = (failure: unknown): string =>
  describeError(failure) || i18n.t('videoEditor.aiPanel.unknown')

/** What the assistant writes. Why it doesn't is for the user. */
export async function requestAiAssist(
  { kind, prompt }: AiAssistRequest,
  signal: AbortSignal,
): Promise<string> {
  const timeout = AbortSignal.timeout(LONGEST_WAIT_MS)
  try {
    const { content } = await fetchServiceJson('/server/ai/assist', aiAssistResponse, {
      method: 'POST',
      body: { kind, prompt },
      signal: AbortSignal.any([signal, timeout]),
      headers: { 'Accept-Language': i18n.language },
      logLabel: '[ai-assist]',
      failureText: i18n.t('videoEditor.aiPanel.unreachable'),
    })
    return content
  } catch (failure) {
    if (timeout.aborted) throw new Error(i18n.t('videoEditor.aiPanel.silent'))
    if (!(failure instanceof RefusedError)) throw failure
    const { told, status } = failure
    throw new Error(told ?? i18n.t('videoEditor.aiPanel.failed', { status }))
  }
}

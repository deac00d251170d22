import type { AiTimelineRow } from '../../../../../common/editor/aiTimeline'
import { describeError, logWarn, reportError } from '../../../../client/logging'
import { type AiCommand, parseAiReply } from '../commands/aiCommands'
import type { Narration } from '../hearing/buildNarration'
import { buildAiEditPrompt } from '../prompt/buildAiEditPrompt'
import { requestAiAssist } from './requestAiAssist'

// Loaded when it is first asked, for the prompt is long.

export { applyAiCommands } from '../commands/applyAiCommands'
export { aiTimelineRows } from '../prompt/timelineRows'

/** The changes with which the assistant would do what is asked for. */
export async function requestAiEdit(
  request: string,
  rows: AiTimelineRow[],
  narration: Narration,
  signal: AbortSignal,
): Promise<AiCommand[]> {
  const prompt = buildAiEditPrompt(request, rows, narration)
  const reply = await requestAiAssist({ kind: 'edit', prompt }, signal).catch((error) => {
    if (!signal.aborted) {
      reportError('editor_ai_chat_failed', error, { message_len: prompt.length })
    }
    throw error
  })
  try {
    return parseAiReply(reply)
  } catch (error) {
    logWarn(`[ai-assist] the answer has no commands: ${describeError(error)}`)
    return []
  }
}

import { logWarn, reportError } from '../../../../client/logging'
import { type AiReply, parseAiReply } from '../commands/parseAiReply'
import { type AiEditRequest, buildAiEditPrompt } from '../prompt/buildAiEditPrompt'
import { requestAiAssist } from './requestAiAssist'

// Loaded when it is first asked, for the prompt is long.

export { applyAiCommands } from '../commands/applyAiCommands'

/** What the assistant says to a request: as a rule, the changes with which it would follow it. */
export async function requestAiEdit(asked: AiEditRequest, signal: AbortSignal): Promise<AiReply> {
  const prompt = buildAiEditPrompt(asked)
  const reply = await requestAiAssist({ kind: 'edit', prompt }, signal).catch((error) => {
    if (!signal.aborted) {
      reportError('editor_ai_chat_failed', error, { message_len: prompt.length })
    }
    throw error
  })
  const answer = parseAiReply(reply)
  if (answer.commands.length === 0) logWarn('[ai-assist] the answer has no commands')
  return answer
}

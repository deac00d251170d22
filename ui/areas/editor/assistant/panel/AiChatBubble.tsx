/*
 * Draws one entry of the chat as a list item. An entry with text is shown as it is, in the look of
 * its role. One without text reports what was done: the applied commands in summary, then what the
 * assistant said, then how many were skipped.
 */
import { useTranslation } from 'react-i18next'
import type { AiChatEntry } from '../work/chat'
import { summarizeAiCommand } from './summarizeAiCommand'

const BUBBLE = 'max-w-[90%] whitespace-pre-wrap break-words rounded-xl px-3 py-2 text-sm'

const LOOKS = {
  user: 'self-end bg-primary/12',
  ai: 'self-start bg-muted',
  error: 'self-start bg-destructive/8 text-destructive-foreground',
}

/** What the user has said, or what became of it. */
export function AiChatBubble({ entry }: { entry: AiChatEntry }) {
  const { t } = useTranslation()
  if ('text' in entry) {
    return <li className={`${BUBBLE} ${LOOKS[entry.role]}`}>{entry.text}</li>
  }
  const { applied, skipped, words } = entry
  // The same is often done to many clips.
  const lines = new Map<string, number>()
  // Commands are counted by their summary, so three that read the same become one line with ×3.
  // The map keeps the order in which the lines first came, and its keys are unique, so they serve
  // as React keys too.
  for (const command of applied) {
    const line = summarizeAiCommand(command, t)
    lines.set(line, (lines.get(line) ?? 0) + 1)
  }
  return (
    <li className={`${BUBBLE} grid gap-1 self-start bg-muted`}>
      {applied.length > 0 ? (
        <>
          <p>{t('videoEditor.aiEdit.appliedCount', { count: applied.length })}</p>
          <ul className="list-disc ps-4">
            {[...lines].map(([line, count]) => (
              <li key={line}>{count > 1 ? `${line} (×${count})` : line}</li>
            ))}
          </ul>
        </>
      ) : (
        <p>{t('videoEditor.aiEdit.nothing')}</p>
      )}
      {words && <p>{words}</p>}
      {skipped > 0 && (
        <p className="text-muted-foreground italic">
          {t('videoEditor.aiEdit.skipped', { count: skipped })}
        </p>
      )}
    </li>
  )
}

import { useAtom } from '@xstate/store-react'
import { MessageSquareText, Send } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Textarea } from '../../../../kit/controls/Textarea'
import { useWork } from '../../../../project/work'
import { editorWork } from '../../work/editorWork'
import { AiCard, AskButton } from './AiCard'
import { AiChatBubble } from './AiChatBubble'

/** The user says in plain words what to change. */
export function EditByChatPanel() {
  const { t } = useTranslation()
  const { chat } = useWork(editorWork).assistant
  const entries = useAtom(chat.entries)
  const phase = useAtom(chat.phase)
  const message = useAtom(chat.message)
  const list = useRef<HTMLOListElement>(null)
  const field = useRef<HTMLTextAreaElement>(null)
  const lastId = entries.at(-1)?.id
  useEffect(() => {
    if (lastId) list.current?.lastElementChild?.scrollIntoView({ block: 'nearest' })
  }, [lastId])
  function send() {
    field.current?.focus() // the button is off until the answer is there
    chat.send()
  }
  return (
    <AiCard
      icon={MessageSquareText}
      title={t('videoEditor.aiEdit.title')}
      subtitle={t('videoEditor.aiEdit.subtitle')}
    >
      {entries.length > 0 && (
        <ol
          ref={list}
          aria-live="polite"
          className="flex max-h-[max(7rem,60cqh-19rem)] flex-col gap-2 overflow-y-auto overscroll-contain"
        >
          {entries.map((entry) => (
            <AiChatBubble key={entry.id} entry={entry} />
          ))}
        </ol>
      )}
      <Textarea
        ref={field}
        aria-label={t('videoEditor.aiEdit.placeholder')}
        placeholder={t('videoEditor.aiEdit.placeholder')}
        rows={2}
        value={message}
        onChange={({ target }) => chat.message.set(target.value)}
      />
      {phase !== 'idle' && (
        <p className="text-muted-foreground text-xs">
          {t(`videoEditor.aiEdit.${phase === 'listening' ? 'listening' : 'working'}`)}
        </p>
      )}
      <AskButton
        icon={Send}
        isBusy={phase !== 'idle'}
        disabled={message.trim() === ''}
        onAsk={send}
        onCancel={chat.cancel}
      >
        {t('videoEditor.aiEdit.send')}
      </AskButton>
    </AiCard>
  )
}

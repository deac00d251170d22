/*
 * Holds the chat in which the user asks for changes: the entries so far, the field for the next
 * request and a line with a cancel button while an answer is awaited. Entries, phase and message
 * are atoms of the chat, so this component adds only what needs the DOM: focus, scrolling,
 * selection and keys. A request leaves through send, by button or by Enter, and a simple example
 * merely fills the field.
 */
import { useAtom } from '@xstate/store-react'
import { MessageSquareText, Send } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'
import { Spinner } from '../../../../kit/controls/Spinner'
import { Textarea } from '../../../../kit/controls/Textarea'
import { useWork } from '../../../../project/work'
import { editorWork } from '../../work/editorWork'
import { useStepKeys } from '../../work/useStepKeys'
import { useIsAssistantSimple } from '../work/assistantQuery'
import { AiCard } from './AiCard'
import { AiChatBubble } from './AiChatBubble'
import { SimpleRequests } from './SimpleRequests'

/** Vietnamese letters are composed of several keys, and Enter may end that. Some browsers tell it by the number alone. */
const isComposing = ({ nativeEvent, keyCode }: KeyboardEvent) =>
  nativeEvent.isComposing || keyCode === 229

/** The user says in plain words what to change. */
export function EditByChatPanel() {
  const { t } = useTranslation()
  const { assistant, actions } = useWork(editorWork)
  const { chat } = assistant
  const entries = useAtom(chat.entries)
  const phase = useAtom(chat.phase)
  const message = useAtom(chat.message)
  const isSimple = useIsAssistantSimple()
  const list = useRef<HTMLOListElement>(null)
  const form = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLTextAreaElement>(null)
  const isBusy = phase !== 'idle'
  const isNew = entries.length === 0
  // The field and the video share the step keys. A step is passed on to the video only when the
  // field is empty; otherwise it belongs to the typing.
  const { stepKeys, endTyping } = useStepKeys({
    text: message,
    write: (text) => chat.message.set(text),
    stepOfVideo(step) {
      if (message === '') actions[step]() // what was typed last has become a change of the video
    },
  })
  // The effect hangs on the id of the last entry, so the list scrolls when an entry is added and
  // not when one changes. It goes to the top of that entry, which lets a long answer be read from
  // its beginning. offsetTop counts from the list because the list is positioned as relative.
  const lastId = entries.at(-1)?.id
  useEffect(() => {
    const last = list.current?.lastElementChild
    if (lastId && last instanceof HTMLElement) list.current?.scrollTo({ top: last.offsetTop })
  }, [lastId])
  useEffect(() => {
    // Whatever comes above it, whoever writes goes on seeing what they write, and can cancel.
    if (form.current?.contains(document.activeElement)) {
      // With no dependency list this runs after each render, which nearest makes bearable: it
      // doesn't move anything while the form is in view.
      form.current.scrollIntoView({ block: 'nearest' })
    }
  })

  // The check for isBusy is needed for Enter, since only the button is disabled while an answer is
  // awaited.
  async function send() {
    if (isBusy) return
    field.current?.focus() // the button is off until the answer is there
    // Kept from before the sending, to recognise the same words if they stand in the field again
    // afterwards.
    const request = message.trim()
    endTyping()
    await chat.send()
    // What comes back makes way for whatever is typed next.
    setTimeout(() => {
      // The timeout lets React write the value into the field first. Words that differ from the
      // request are the user's own and keep their cursor.
      if (field.current?.value === request) field.current.setSelectionRange(0, request.length)
    })
  }
  function cancel() {
    // The cancel button disappears once the phase is idle, and the focus would be lost with it.
    field.current?.focus()
    chat.cancel()
  }
  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>) {
    // The onKeyDown prop comes after the spread of stepKeys and replaces theirs, so their handler
    // has to be called from here.
    stepKeys.onKeyDown(event)
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return
    // Keeps the line break out of the field, also while busy, when send returns at once. Shift and
    // Enter together still make one.
    event.preventDefault()
    send()
  }
  return (
    <AiCard
      icon={MessageSquareText}
      title={t('videoEditor.aiEdit.title')}
      subtitle={isNew && !isSimple ? t('videoEditor.aiEdit.subtitle') : undefined}
      className="max-h-[max(17rem,100cqh-3.75rem)] *:shrink-0"
    >
      {!isNew && (
        <ol
          ref={list}
          aria-live="polite"
          aria-label={t('videoEditor.aiEdit.title')}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can scroll it
          tabIndex={0}
          className="focus-ring relative flex min-h-16 shrink! flex-col gap-2 overflow-y-auto overscroll-contain rounded-lg *:shrink-0"
        >
          {entries.map((entry) => (
            <AiChatBubble key={entry.id} entry={entry} />
          ))}
        </ol>
      )}
      <div ref={form} className="grid gap-3">
        <div className="flex flex-wrap items-end gap-2">
          <Textarea
            ref={field}
            aria-label={t('videoEditor.aiEdit.placeholder')}
            placeholder={t('videoEditor.aiEdit.placeholder')}
            rows={2}
            style={{ maxHeight: '5lh' }}
            className="flex-[999_1_12rem]"
            value={message}
            {...stepKeys}
            onKeyDown={onKeyDown}
          />
          <Button
            variant="secondary"
            className="grow"
            disabled={isBusy || message.trim() === ''}
            onClick={send}
          >
            {isBusy ? <Spinner /> : <Send />}
            {t('videoEditor.aiEdit.send')}
          </Button>
        </div>
        {isBusy && (
          <div className="flex items-center gap-2">
            <p role="status" className="grow text-muted-foreground text-xs">
              {t(`videoEditor.aiEdit.${phase === 'listening' ? 'listening' : 'working'}`)}
            </p>
            <Button variant="outline" onClick={cancel}>
              {t('common.cancel')}
            </Button>
          </div>
        )}
      </div>
      {isNew && isSimple && (
        <SimpleRequests
          onChoose={(request) => {
            // Only fills the field, so the user can change the example before sending it.
            chat.message.set(request)
            field.current?.focus()
          }}
        />
      )}
    </AiCard>
  )
}

/*
 * Lists the script boxes of one section and lets the user add and remove them. The boxes and jobs
 * live in the shared voice state; for each box the job, the voice and the pending flag are worked
 * out anew on every render and passed to its row. Edits go back as actions with the box's id. What
 * the section does itself is to keep the keyboard focus in a sensible place when boxes come and
 * go.
 */
import { Plus } from 'lucide-react'
import { useId, useRef } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { boxJob, boxVoice, isBoxPending } from '../work/boxJob'
import type { VoiceSection } from '../work/voiceBatch'
import { useVoiceFlow } from '../work/voiceFlow'
import { VoiceBatchBoxRow } from './VoiceBatchBoxRow'

/** The scripts for one section of the videos, each in its box. */
export function VoiceBatchSection({ section }: { section: VoiceSection }) {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { jobs, batch } = state
  // Ties the section to its heading, so that each section is announced by its own name.
  const id = useId()
  const list = useRef<HTMLUListElement>(null)
  const boxes = batch.boxes[section]
  const label = t(`sections.${section}.label`)

  function addBox() {
    // The new box has to be in the document before it can be looked up. Without flushSync the
    // focus would go to the box that was last until now, or nowhere in an empty list.
    flushSync(() => actions.handleAddBox(section))
    list.current?.querySelector<HTMLElement>('li:last-child textarea')?.focus()
  }

  // The focus moves before the box is removed, since the neighbours are found from the row that
  // holds the focus.
  function removeBox(boxId: string) {
    // Lets the keyboard go on beside the box.
    const row = document.activeElement?.closest('li')
    // The next row is preferred and the last row falls back on the one before it; a lone box has
    // neither, and the focus is left alone.
    const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
    // The last button of a row is the one that removes it, so several boxes can be removed by
    // pressing the same key again.
    neighbour?.querySelector<HTMLElement>('button:last-child')?.focus()
    actions.handleRemoveBox(boxId)
  }

  return (
    <section aria-labelledby={id} className="grid gap-2">
      <div className="flex items-center gap-2">
        <h2 id={id} className="font-heading font-semibold text-sm">
          {label}
        </h2>
        <Badge variant="secondary">{boxes.length}</Badge>
        <Button
          variant="outline"
          size="sm"
          className="ms-auto"
          aria-label={`${t('voiceBatch.add')}: ${label}`}
          disabled={batch.isFull || batch.submitting}
          onClick={addBox}
        >
          <Plus />
          {t('voiceBatch.add')}
        </Button>
      </div>
      <ul ref={list} className="grid gap-3">
        {boxes.map((box, index) => (
          <VoiceBatchBoxRow
            key={box.id}
            label={`${label} ${index + 1}`}
            text={box.text}
            job={boxJob(box, jobs)}
            voice={boxVoice(box, jobs)}
            isPending={isBoxPending(box, jobs)}
            submitting={batch.submitting}
            onTextChange={(text) => actions.handleBoxText(box.id, text)}
            onRedo={() => actions.handleRedoBox(box.id)}
            onKeep={() => actions.handleKeepVoices(box.id)}
            onRemove={() => removeBox(box.id)}
          />
        ))}
      </ul>
    </section>
  )
}

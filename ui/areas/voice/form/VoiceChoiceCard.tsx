/*
 * Draws a voice as a list item with one button to hear it and another to choose it. Sample voices
 * and kept ones both go through the same card, and a tile to add a voice goes with them. Hearing
 * is handled here by the preview player, while the choice is left to the caller, so a voice can be
 * heard without being chosen.
 */
import { Check, Play, Plus, Square } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { VoiceTemplate } from '../../../../common/voice'
import { cn } from '../../../kit/cn'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { AddTile } from './AddTile'
import { formatClipSeconds } from './formatClip'
import { useVoicePreviewPlayer } from './useVoicePreviewPlayer'

/**
 * Shared by the cards of a list; which one is selected is decided outside them.
 */
export interface ChoiceProps {
  isSelected: boolean
  disabled: boolean
  onSelect(): void
}

interface VoiceChoiceCardProps extends ChoiceProps {
  name: string
  /**
   * When left out, no length is shown.
   */
  durationSeconds?: number
  previewUrl: string
  /** What else can be done with the voice. */
  children?: ReactNode
}

/** A voice that can be heard and chosen. */
export function VoiceChoiceCard(props: VoiceChoiceCardProps) {
  const { name, durationSeconds, previewUrl, isSelected, disabled, onSelect, children } = props
  const { t } = useTranslation()
  const { playing, toggle } = useVoicePreviewPlayer(previewUrl)
  // The two buttons are siblings, since HTML allows no button inside another. While the card is
  // disabled, a preview that plays can still be stopped, but none can be started.
  return (
    <li
      className={cn(
        'flex items-center gap-1 rounded-xl border p-1.5 transition-colors',
        isSelected ? 'border-primary bg-primary/8' : 'hover:bg-accent/50',
      )}
    >
      <Button
        variant="secondary"
        size="icon"
        className="rounded-full"
        aria-label={`${t('voice.clone.templatePreview')}: ${name}`}
        aria-pressed={playing}
        disabled={disabled && !playing}
        onClick={toggle}
      >
        {playing ? <Square /> : <Play />}
      </Button>
      <button
        type="button"
        aria-pressed={isSelected}
        disabled={disabled}
        onClick={onSelect}
        className="focus-ring disabled-look flex min-w-0 grow items-center gap-2 rounded-lg px-1.5 py-0.5 text-start"
      >
        <span className="grid min-w-0 grow">
          <CutText className="font-medium text-sm">{name}</CutText>
          {durationSeconds !== undefined && (
            <span className="text-muted-foreground text-xs tabular-nums">
              {formatClipSeconds(durationSeconds)}
            </span>
          )}
        </span>
        {isSelected && <Check aria-hidden className="size-4 shrink-0 text-primary" />}
      </button>
      {children}
    </li>
  )
}

/**
 * The template's fields become props of the card; `choice` is spread last and wins where both have
 * the same one.
 */
export const TemplateVoiceCard = ({
  template,
  ...choice
}: ChoiceProps & { template: VoiceTemplate }) => <VoiceChoiceCard {...template} {...choice} />

export function AddVoiceCard({ disabled, onAdd }: { disabled: boolean; onAdd(): void }) {
  const { t } = useTranslation()
  return (
    <AddTile
      icon={Plus}
      title={t('voice.clone.addVoice')}
      hint={t('voice.clone.addVoiceHint')}
      disabled={disabled}
      onClick={onAdd}
    />
  )
}

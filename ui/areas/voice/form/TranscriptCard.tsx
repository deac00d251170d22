/*
 * Edits the text to be read and shows below it what it costs against the balance. The card keeps
 * no text itself and hands each change to the caller. Below the field stand the length and, beside
 * it, either a warning or the credits that will be used.
 */
import { Quote } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { LONGEST_TEXT } from '../../../../common/voice'
import { NodeCard } from '../../../kit/canvas/nodeParts'
import { cn } from '../../../kit/cn'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import { isUnlimited } from '../../../kit/format'

interface TranscriptCardProps {
  text: string
  disabled: boolean
  /** Null while nobody knows. */
  balance: number | null
  /** Its voice was just made, and is paid. */
  isRead: boolean
  className?: string
  onChange(text: string): void
}

/** The text that is read; each character costs a credit. */
export function TranscriptCard(props: TranscriptCardProps) {
  const { text, disabled, balance, isRead, className, onChange } = props
  const { t } = useTranslation()
  const id = useId()
  // With an unknown or unlimited balance there is no use in telling the cost.
  const countsCredits = balance !== null && !isUnlimited(balance)
  // The warning needs a known balance smaller than the length, and a voice that was not just made.
  // With 100 credits, 120 characters bring the warning; with 120 credits they are affordable and
  // the cost is shown instead. An empty text shows no cost.
  return (
    <NodeCard className={cn('gap-3 p-4', className)}>
      <Label htmlFor={id}>
        <Quote aria-hidden className="size-4 text-muted-foreground" />
        {t('voice.card.transcript')}
      </Label>
      <Textarea
        id={id}
        rows={6}
        className="nowheel min-h-0 grow"
        value={text}
        maxLength={LONGEST_TEXT}
        placeholder={t('voice.textPlaceholder')}
        disabled={disabled}
        onChange={(event) => onChange(event.currentTarget.value)}
      />
      <div className="flex justify-between gap-2 text-muted-foreground text-xs tabular-nums">
        {t('voice.perCreditHint', { num: text.length })}
        {balance !== null && text.length > balance && !isRead ? (
          <span role="alert" className="text-destructive-foreground">
            {t('voice.insufficientCredits')}
          </span>
        ) : (
          countsCredits &&
          text !== '' && (
            <span>
              {t('voiceBatch.willUse')} {t('voiceBatch.credits', { count: text.length })}
            </span>
          )
        )}
      </div>
    </NodeCard>
  )
}

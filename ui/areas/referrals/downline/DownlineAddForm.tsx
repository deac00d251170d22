/*
 * Collects an email address and a rate for a new member below the user and sends both through
 * `addDownline`. The rate is kept as typed but clamped in each render to between 0 and the user's
 * own, and the clamped number is what the stepper, the hint and the request use. While the request
 * runs both buttons are disabled, and its error is shown under the fields.
 */
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Input } from '../../../kit/controls/Input'
import { Label } from '../../../kit/controls/Label'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { formatRate } from '../../../kit/format'
import { addDownline, useCollaboratorChange } from '../work/collaborators'
import { clampPercent } from './downline'

/** Offered to a new member: so much less than the user's own rate. */
const USUAL_SPREAD = 10

interface DownlineAddFormProps {
  /** The user's own rate. */
  maxPercent: number
  /**
   * Called by the cancel button, and also handed to the change hook.
   */
  onClose(): void
}

export function DownlineAddForm({ maxPercent, onClose }: DownlineAddFormProps) {
  const { t } = useTranslation()
  // One base for the ids of both fields, so that each label finds its own input.
  const id = useId()
  const [email, setEmail] = useState('')
  // With an own rate of 30 the form offers 20. With one of 6 this is -4, which the clamp below
  // turns into 0.
  const [typedPercent, setTypedPercent] = useState(maxPercent - USUAL_SPREAD)
  // Derived and not stored, so it also follows a change of the user's rate while the form is open.
  // A typed 45 becomes 30 under a rate of 30, and the hint then shows a spread of 0.
  const percent = clampPercent(typedPercent, maxPercent)
  const addition = useCollaboratorChange(addDownline, onClose)
  const submit = (event: FormEvent) => {
    event.preventDefault()
    // The same conditions that disable the button, checked again for a submit event that comes by
    // another way. An address of spaces alone counts as empty.
    if (!email.trim() || addition.isPending) return
    addition.mutate({ email: email.trim(), commissionPercent: percent })
  }
  return (
    <form className="grid gap-3 rounded-xl border bg-muted/50 p-4" onSubmit={submit}>
      <div className="flex flex-wrap items-end gap-3">
        <div className="grid min-w-56 max-w-md flex-1 gap-2">
          <Label htmlFor={`${id}-email`}>{t('collaborator.downline.emailLabel')}</Label>
          <Input
            id={`${id}-email`}
            autoFocus
            value={email}
            maxLength={254}
            inputMode="email"
            placeholder={t('collaborator.downline.emailPlaceholder')}
            onChange={(event) => setEmail(event.currentTarget.value)}
          />
        </div>
        <div className="grid gap-2">
          <Label htmlFor={`${id}-percent`}>{t('collaborator.downline.percentLabel')}</Label>
          <div className="flex items-center gap-2">
            <NumberStepper
              id={`${id}-percent`}
              aria-label={t('collaborator.downline.percentLabel')}
              value={percent}
              min={0}
              max={maxPercent}
              onChange={setTypedPercent}
            />
            %
          </div>
        </div>
        <Button type="submit" variant="outline" disabled={!email.trim() || addition.isPending}>
          {t(addition.isPending ? 'common.saving' : 'collaborator.downline.add')}
        </Button>
        <Button variant="ghost" disabled={addition.isPending} onClick={onClose}>
          {t('common.cancel')}
        </Button>
      </div>
      <div className="grid gap-1 text-muted-foreground text-xs">
        <p>{t('collaborator.downline.addHint', { max: formatRate(maxPercent) })}</p>
        <p>
          {t('collaborator.downline.spreadHint', {
            theirs: formatRate(percent),
            spread: formatRate(maxPercent - percent),
            mine: formatRate(maxPercent),
          })}
        </p>
      </div>
      {addition.error && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {addition.error.message}
        </p>
      )}
    </form>
  )
}

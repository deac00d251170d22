/*
 * Edits one member's rate as a local draft and hands it over on submit. Sending it, showing an
 * error and closing the editor are left to the owner.
 */
import { Check, X } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { IconAction } from '../../../kit/controls/IconAction'
import { NumberStepper } from '../../../kit/controls/NumberStepper'

interface DownlineRateEditorProps {
  /** Whose rate it is. */
  member: string
  /** The member's own. */
  percent: number
  max: number
  saving: boolean
  onSave(percent: number): void
  onCancel(): void
}

export function DownlineRateEditor(props: DownlineRateEditorProps) {
  const { t } = useTranslation()
  const { member, saving } = props
  // Taken from the props only on mounting, so a new `percent` from outside doesn't overwrite what
  // the user is typing.
  const [percent, setPercent] = useState(props.percent)
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (!saving) props.onSave(percent)
  }
  return (
    <form ref={selectRate} className="flex items-center gap-1" onSubmit={submit}>
      <NumberStepper
        className="w-28"
        value={percent}
        min={0}
        max={props.max}
        aria-label={`${t('collaborator.downline.editRate')}: ${member}`}
        onChange={setPercent}
      />
      <IconAction
        type="submit"
        size="icon-sm"
        label={t('common.save')}
        name={member}
        disabled={saving}
      >
        <Check />
      </IconAction>
      <IconAction
        size="icon-sm"
        label={t('common.cancel')}
        name={member}
        disabled={saving}
        onClick={props.onCancel}
      >
        <X />
      </IconAction>
    </form>
  )
}

/**
 * Defined outside the component so that the ref keeps its identity: React calls it with the form
 * on mounting and with null on unmounting. A function made anew in each render would select the
 * text again after every change.
 */
const selectRate = (form: HTMLFormElement | null) => form?.querySelector('input')?.select()

/*
 * Draws the inputs for name, phone and note, with an error below them. It keeps no values: each
 * input shows its part of fields and reports a change to the caller, who merges it. The form
 * element and the submit button are not here but in ApplicationDialog.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Input } from '../../../kit/controls/Input'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'

interface ApplicationFields {
  fullName: string
  phone: string
  /**
   * Plain text here, even when empty; ApplicationDialog makes null of a blank one when it checks
   * the fields.
   */
  note: string
}

interface CollaboratorApplicationFormProps {
  fields: ApplicationFields
  /**
   * Undefined as long as nothing has failed, and then no alert is rendered.
   */
  errorMessage: string | undefined
  /**
   * Gets only the field that changed, such as { phone: '09' }, so the caller has to keep the
   * others.
   */
  onChange(change: Partial<ApplicationFields>): void
}

export function CollaboratorApplicationForm(props: CollaboratorApplicationFormProps) {
  const { fields, errorMessage, onChange } = props
  const { t } = useTranslation()
  // A common prefix for the ids that connect labels and inputs, unique to each instance of the
  // form.
  const id = useId()
  // The maxLength values only stop overlong typing. Whether the fields can be sent is for the
  // schema in ApplicationDialog to say.
  return (
    <div className="grid gap-4 border-t pt-5 sm:grid-cols-2">
      <div className="grid content-start gap-2">
        <Label htmlFor={`${id}-name`}>{t('collaborator.apply.fullName')}</Label>
        <Input
          id={`${id}-name`}
          value={fields.fullName}
          maxLength={255}
          placeholder={t('collaborator.apply.fullNamePlaceholder')}
          onChange={(event) => onChange({ fullName: event.currentTarget.value })}
        />
      </div>
      <div className="grid content-start gap-2">
        <Label htmlFor={`${id}-phone`}>{t('collaborator.apply.phone')}</Label>
        <Input
          id={`${id}-phone`}
          value={fields.phone}
          maxLength={32}
          inputMode="tel"
          placeholder="09xxxxxxxx"
          onChange={(event) => onChange({ phone: event.currentTarget.value })}
        />
      </div>
      <div className="grid gap-2 sm:col-span-2">
        <Label htmlFor={`${id}-note`}>{t('collaborator.apply.note')}</Label>
        <Textarea
          id={`${id}-note`}
          value={fields.note}
          maxLength={2000}
          placeholder={t('collaborator.apply.notePlaceholder')}
          onChange={(event) => onChange({ note: event.currentTarget.value })}
        />
      </div>
      {errorMessage && (
        <p role="alert" className="text-destructive-foreground text-sm sm:col-span-2">
          {errorMessage}
        </p>
      )}
    </div>
  )
}

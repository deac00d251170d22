/*
 * Holds an application from typing to sending. The fields live here and go down to
 * CollaboratorApplicationForm, which reports changes one at a time. Each render checks them
 * against the newApplication schema, and only a result that passes can be sent. The caller decides
 * whether the dialog is open and hears of it through onOpenChange, which also serves to close it
 * once the submission is done.
 */
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { newApplication } from '../../../../common/referrals'
import { Button } from '../../../kit/controls/Button'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { submitApplication, useCollaboratorChange } from '../work/collaborators'
import { CollaboratorAbout } from './CollaboratorAbout'
import { CollaboratorApplicationForm } from './CollaboratorApplicationForm'

interface ApplicationDialogProps {
  open: boolean
  onOpenChange(open: boolean): void
}

export function ApplicationDialog({ open, onOpenChange }: ApplicationDialogProps) {
  const { t } = useTranslation()
  // The submit button stands in the footer, outside the form element, and is tied to it by this
  // id.
  const formId = useId()
  // Kept outside the popup, so that what was typed is still there when the dialog is closed and
  // opened again.
  const [fields, setFields] = useState({ fullName: '', phone: '', note: '' })
  const submission = useCollaboratorChange(submitApplication, () => onOpenChange(false))
  // A note of nothing but spaces is passed as null, any other without the spaces around it. The
  // result is undefined until the schema accepts all fields, which disables the submit button.
  const { data: application } = newApplication.safeParse({
    ...fields,
    note: fields.note.trim() || null,
  })
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (application && !submission.isPending) submission.mutate(application)
  }
  // While a submission runs, closing is ignored, so that its outcome isn't missed. The error is
  // cleared only once the dialog has finished closing, or else it would vanish while still in
  // view.
  return (
    <Dialog
      open={open}
      onOpenChange={(isOpen) => !submission.isPending && onOpenChange(isOpen)}
      onOpenChangeComplete={(isOpen) => !isOpen && submission.reset()}
    >
      <DialogPopup className="max-w-xl">
        <DialogHeader>
          <DialogTitle>{t('collaborator.apply.title')}</DialogTitle>
          <DialogDescription>{t('collaborator.apply.desc')}</DialogDescription>
        </DialogHeader>
        <DialogPanel render={<form id={formId} onSubmit={submit} />} className="grid gap-5">
          <CollaboratorAbout />
          <CollaboratorApplicationForm
            fields={fields}
            errorMessage={submission.error?.message}
            onChange={(change) => setFields({ ...fields, ...change })}
          />
        </DialogPanel>
        <DialogFooter>
          <DialogClose render={<Button variant="outline" disabled={submission.isPending} />}>
            {t('common.cancel')}
          </DialogClose>
          <Button type="submit" form={formId} disabled={!application || submission.isPending}>
            {t(submission.isPending ? 'common.saving' : 'collaborator.apply.submit')}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}

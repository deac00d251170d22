/*
 * Lays out the form, the refusal and the buttons that dialogs for a project's name share. The
 * fields come in as children and the caller keeps their state; this code only decides whether a
 * submit gets through to onSubmit.
 */
import { CircleAlert } from 'lucide-react'
import { type FormEvent, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { DialogClose, DialogFooter, DialogPanel } from '../../../kit/overlays/Dialog'

interface ProjectFormProps {
  /** The label of the button that goes ahead. */
  action: string
  canSubmit: boolean
  isPending: boolean
  /** Why it was refused. */
  refusal: string | null
  onSubmit(): void
  /** The fields. */
  children: ReactNode
}

/** What a dialog for a project's name holds below its title. */
export function ProjectForm(props: ProjectFormProps) {
  const { action, canSubmit, isPending, refusal, onSubmit, children } = props
  const { t } = useTranslation()
  // The submit button stands in the footer, outside the form element, and reaches it through this
  // id.
  const id = useId()
  const submit = (event: FormEvent) => {
    event.preventDefault()
    // The button's state alone would not do: a submit may also be requested from the form itself,
    // as by requestSubmit().
    if (canSubmit && !isPending) onSubmit()
  }
  return (
    <>
      <DialogPanel render={<form id={id} onSubmit={submit} />} className="grid gap-4">
        {children}
        {refusal && (
          <Alert variant="error">
            <CircleAlert />
            <AlertDescription>{refusal}</AlertDescription>
          </Alert>
        )}
      </DialogPanel>
      <DialogFooter>
        <DialogClose render={<Button variant="outline" />}>{t('projects.cancel')}</DialogClose>
        <Button type="submit" form={id} disabled={!canSubmit} loading={isPending}>
          {action}
        </Button>
      </DialogFooter>
    </>
  )
}

import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SAVED_TEMPLATE_NAME_MAX } from '../../../../common/titles/savedTemplates'
import { Button } from '../../../kit/controls/Button'
import { Input } from '../../../kit/controls/Input'
import { Label } from '../../../kit/controls/Label'
import { Switch } from '../../../kit/controls/Switch'
import {
  Dialog,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { createTitleTemplate, type SavedDesign } from './savedTemplates'
import {
  useRequestProblem,
  useSavedTitleTemplates,
  useTemplateChange,
} from './useSavedTitleTemplates'

interface SaveTemplateDialogProps {
  open: boolean
  config: SavedDesign
  onClose(): void
}

/** Asks how a design is to be called and who may use it, and saves it. */
export function SaveTemplateDialog({ open, config, onClose }: SaveTemplateDialogProps) {
  const { t } = useTranslation()
  const id = useId()
  const problemOf = useRequestProblem()
  const { data: templates = [] } = useSavedTitleTemplates()
  const [typed, setTyped] = useState('')
  const [shared, setShared] = useState(false)
  const { mutate: save, isPending, error, reset } = useTemplateChange(createTitleTemplate)
  const name = typed.trim()
  const isTaken = templates.some((template) => template.mine && template.name === name)

  function submit(event: FormEvent) {
    event.preventDefault()
    if (name && !isPending) save({ name, config, shared }, { onSuccess: onClose })
  }
  function startAnew() {
    setTyped('')
    setShared(false)
    reset()
  }

  return (
    <Dialog
      open={open}
      onOpenChange={() => !isPending && onClose()}
      onOpenChangeComplete={(isOpen) => !isOpen && startAnew()}
    >
      <DialogPopup className="max-w-md">
        <DialogHeader>
          <DialogTitle>{t('titleWorkflow.saved.saveTitle')}</DialogTitle>
          <DialogDescription>{t('titleWorkflow.saved.saveDesc')}</DialogDescription>
        </DialogHeader>
        <DialogPanel render={<form id={`${id}-form`} onSubmit={submit} />} className="grid gap-2">
          <Label htmlFor={id}>{t('titleWorkflow.saved.nameLabel')}</Label>
          <Input
            id={id}
            value={typed}
            maxLength={SAVED_TEMPLATE_NAME_MAX}
            placeholder={t('titleWorkflow.saved.namePlaceholder')}
            disabled={isPending}
            onChange={(event) => setTyped(event.currentTarget.value)}
          />
          {isTaken && !isPending && (
            <p className="text-muted-foreground text-sm">{t('titleWorkflow.saved.sameName')}</p>
          )}
          <Label className="mt-2 justify-between">
            {t('titleWorkflow.saved.shareTeam')}
            <Switch checked={shared} disabled={isPending} onCheckedChange={setShared} />
          </Label>
          {error && (
            <p role="alert" className="text-destructive-foreground text-sm">
              {problemOf(error, 'saveError')}
            </p>
          )}
        </DialogPanel>
        <DialogFooter>
          <Button type="submit" form={`${id}-form`} disabled={!name} loading={isPending}>
            {t('titleWorkflow.saved.save')}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}

/*
 * Holds the name and the sharing choice while the dialog is open, and sends them with the design
 * to createTitleTemplate. Saving goes through the mutation, whose pending state and error are
 * shown in the dialog. Success closes it; after a failure it stays open with what was typed, ready
 * for another try.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { TemplateId } from '../../../../common/titles'
import { SAVED_TEMPLATE_NAME_MAX } from '../../../../common/titles/savedTemplates'
import { Label } from '../../../kit/controls/Label'
import { Switch } from '../../../kit/controls/Switch'
import { NameDialog } from '../../../kit/overlays/NameDialog'
import { createTitleTemplate, type SavedDesign } from './savedTemplates'
import {
  useRequestProblem,
  useSavedTitleTemplates,
  useTemplateChange,
} from './useSavedTitleTemplates'

interface SaveTemplateDialogProps {
  open: boolean
  templateId: TemplateId
  config: SavedDesign
  onClose(): void
}

/** Asks how a design is to be called and who may use it, and saves it. */
export function SaveTemplateDialog({ open, templateId, config, onClose }: SaveTemplateDialogProps) {
  const { t } = useTranslation()
  const problemOf = useRequestProblem()
  // Empty until the list has loaded, so the hint about a name in use may come late or not at all.
  const { data: templates = [] } = useSavedTitleTemplates()
  const [name, setName] = useState('')
  const [shared, setShared] = useState(false)
  const { mutate: save, isPending, error, reset } = useTemplateChange(createTitleTemplate)
  // Only the user's own designs count, and spaces around the name don't: " News " matches "News".
  // It leads to a hint and doesn't keep the user from saving. The hint is hidden while saving,
  // when the list may come to hold the new design itself.
  const isTaken = templates.some((template) => template.mine && template.name === name.trim())

  // The dialog stays mounted while closed, so without this the next opening would show the old
  // name, choice and error. It is tied to onClosed and not to onClose.
  function startAnew() {
    setName('')
    setShared(false)
    reset()
  }

  return (
    <NameDialog
      open={open}
      title={t('titleWorkflow.saved.saveTitle')}
      description={t('titleWorkflow.saved.saveDesc')}
      name={name}
      labels={{
        name: t('titleWorkflow.saved.nameLabel'),
        example: t('titleWorkflow.saved.namePlaceholder'),
        cancel: t('titleWorkflow.exportCancel'),
        confirm: t('titleWorkflow.saved.save'),
      }}
      maxLength={SAVED_TEMPLATE_NAME_MAX}
      saving={isPending}
      error={error && problemOf(error, 'saveError')}
      onNameChange={setName}
      onConfirm={(newName) =>
        save({ name: newName, templateId, config, shared }, { onSuccess: onClose })
      }
      onClose={onClose}
      onClosed={startAnew}
    >
      {isTaken && !isPending && (
        <p className="text-muted-foreground text-sm">{t('titleWorkflow.saved.sameName')}</p>
      )}
      <Label className="mt-2 justify-between">
        {t('titleWorkflow.saved.shareTeam')}
        <Switch checked={shared} disabled={isPending} onCheckedChange={setShared} />
      </Label>
    </NameDialog>
  )
}

/*
 * Compares the current design and caption look with those of the untouched template, and offers to
 * save them once they differ. A freeform design goes through bakeFreeformTexts and others through
 * withoutTitles before they are compared and saved. The dialog gets the same design that was
 * compared, with the caption look added.
 */
import { Bookmark } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { DEFAULT_CAPTION_LOOK } from '../clips/textLook'
import { bakeFreeformTexts } from '../design/layerTexts'
import { withoutTitles } from '../work/fixedTexts'
import { isFreeform, mergeDesign, picturesOf } from '../work/titleTemplates'
import { useTitleCardStore } from '../work/titleWork'
import { SaveTemplateDialog } from './SaveTemplateDialog'

/** Keeps the design for other projects, with what the selected video says. It shows once there is any. */
export function SaveAsTemplateButton() {
  const { t } = useTranslation()
  const { templateId, selectedConfig, captionLook } = useTitleCardStore().state
  const [open, setOpen] = useState(false)
  const design = isFreeform(selectedConfig)
    ? bakeFreeformTexts(selectedConfig)
    : withoutTitles(templateId, selectedConfig)
  const hasPicture = picturesOf(templateId, design).some((image) => image !== '') // too long to be compared
  const untouched = [mergeDesign(templateId, null), DEFAULT_CAPTION_LOOK]
  // The comparison is of JSON text, so the order of keys counts as well: equal values in another
  // order would pass for a change. A picture settles it beforehand.
  if (!hasPicture && JSON.stringify([design, captionLook]) === JSON.stringify(untouched))
    return null
  return (
    <>
      <Button variant="outline" size="sm" onClick={() => setOpen(true)}>
        <Bookmark />
        {t('titleWorkflow.saved.saveAs')}
      </Button>
      <SaveTemplateDialog
        open={open}
        templateId={templateId}
        config={{ ...design, captionLook }}
        onClose={() => setOpen(false)}
      />
    </>
  )
}

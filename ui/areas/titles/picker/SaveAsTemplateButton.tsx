import { Bookmark } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { DEFAULT_CAPTION_LOOK } from '../clips/textLook'
import { bakeFreeformTexts } from '../design/layerTexts'
import { DEFAULT_FREEFORM_CONFIG } from '../design/presets'
import { isFreeform } from '../work/titleTemplates'
import { useTitleCardStore } from '../work/titleWork'
import { SaveTemplateDialog } from './SaveTemplateDialog'

const UNTOUCHED = JSON.stringify({
  ...DEFAULT_FREEFORM_CONFIG,
  captionLook: DEFAULT_CAPTION_LOOK,
})

/** Keeps the design for other projects, with what the selected video says. It shows once there is any. */
export function SaveAsTemplateButton() {
  const { t } = useTranslation()
  const { selectedConfig, captionLook } = useTitleCardStore().state
  const [open, setOpen] = useState(false)
  if (!isFreeform(selectedConfig)) return null
  const config = { ...bakeFreeformTexts(selectedConfig), captionLook }
  const hasPicture = config.layers.some(({ image }) => image !== '') // too long to be compared
  if (!hasPicture && JSON.stringify(config) === UNTOUCHED) return null
  return (
    <>
      <Button variant="outline" size="sm" className="w-full" onClick={() => setOpen(true)}>
        <Bookmark />
        {t('titleWorkflow.saved.saveAs')}
      </Button>
      <SaveTemplateDialog open={open} config={config} onClose={() => setOpen(false)} />
    </>
  )
}

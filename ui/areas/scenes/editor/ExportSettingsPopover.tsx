import { Settings } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Popover, PopoverPopup, PopoverTrigger } from '../../../kit/overlays/Popover'
import { ExportFormatPicker } from '../../../project/exportWorkflow/ExportFormatPicker'

/** What holds for the clips of all videos. */
export const ExportSettingsPopover = (picker: ComponentProps<typeof ExportFormatPicker>) => (
  <Popover>
    <PopoverTrigger
      render={
        <Button
          variant="outline"
          size="icon-lg"
          aria-label={useTranslation().t('editWorkflow.settings')}
          disabled={picker.disabled}
        />
      }
    >
      <Settings />
    </PopoverTrigger>
    <PopoverPopup side="top" align="start" className="w-96">
      <ExportFormatPicker {...picker} />
    </PopoverPopup>
  </Popover>
)

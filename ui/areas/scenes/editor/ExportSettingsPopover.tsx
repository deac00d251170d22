import { Settings } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Popover, PopoverPopup, PopoverTrigger } from '../../../kit/overlays/Popover'
import { ExportFormatPicker } from '../ExportFormatPicker'

type ExportSettingsPopoverProps = ComponentProps<typeof ExportFormatPicker> & { disabled: boolean }

/** What holds for the clips of all videos. */
export const ExportSettingsPopover = ({ disabled, ...picker }: ExportSettingsPopoverProps) => (
  <Popover>
    <PopoverTrigger
      render={
        <Button
          variant="outline"
          size="icon-lg"
          aria-label={useTranslation().t('editWorkflow.settings')}
          disabled={disabled}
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

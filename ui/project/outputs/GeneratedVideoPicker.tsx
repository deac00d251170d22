import { Film } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogPopup,
  DialogTitle,
  DialogTrigger,
} from '../../kit/overlays/Dialog'
import { ADD_TILE_CLASS } from '../../media/AddMediaButton'
import { GeneratedVideos, type GeneratedVideosProps } from './GeneratedVideos'

interface GeneratedVideoPickerProps extends GeneratedVideosProps {
  /** With both, the caller opens the dialog; otherwise there is a tile for it. */
  open?: boolean
  onOpenChange?(open: boolean): void
}

/** Offers the videos that other tools of the project have made: one, several or all at once. */
export function GeneratedVideoPicker(props: GeneratedVideoPickerProps) {
  const { open, onOpenChange, ...videos } = props
  const { t } = useTranslation()
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      {open === undefined && (
        <DialogTrigger render={<Button variant="ghost" className={ADD_TILE_CLASS} />}>
          <Film />
          {t('autoThumbnail.fromGenerated')}
        </DialogTrigger>
      )}
      <DialogPopup className="max-w-lg">
        <DialogHeader>
          <DialogTitle>
            {t(videos.sources ? 'workflowOutputs.title' : 'autoThumbnail.generatedTitle')}
          </DialogTitle>
          <DialogDescription>
            {t(videos.sources ? 'workflowOutputs.desc' : 'autoThumbnail.generatedDesc')}
          </DialogDescription>
        </DialogHeader>
        <GeneratedVideos {...videos} />
      </DialogPopup>
    </Dialog>
  )
}

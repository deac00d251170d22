import { useState } from 'react'
import { Dialog, DialogHeader, DialogPanel, DialogPopup, DialogTitle } from '../kit/overlays/Dialog'
import { MediaPreviewPlayer } from './MediaPreviewPlayer'

interface MediaPreviewDialogProps {
  /** A video; null while there is nothing to preview. */
  file: { name: string; path: string } | null
  onClose(): void
}

export function MediaPreviewDialog({ file, onClose }: MediaPreviewDialogProps) {
  // Stays while the dialog fades out.
  const [shown, setShown] = useState(file)
  if (file && file.path !== shown?.path) setShown(file)
  return (
    <Dialog open={file !== null} onOpenChange={onClose}>
      <DialogPopup className="sm:w-auto sm:min-w-96 sm:max-w-[92vw]">
        <DialogHeader>
          <DialogTitle title={shown?.name} className="w-0 min-w-full truncate">
            {shown?.name}
          </DialogTitle>
        </DialogHeader>
        <DialogPanel>
          {shown && <MediaPreviewPlayer key={shown.path} path={shown.path} />}
        </DialogPanel>
      </DialogPopup>
    </Dialog>
  )
}

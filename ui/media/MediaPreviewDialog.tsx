import { type KeyboardEvent, useRef, useState } from 'react'
import { Pager } from '../kit/content/Pager'
import { Dialog, DialogHeader, DialogPanel, DialogPopup, DialogTitle } from '../kit/overlays/Dialog'
import { MediaPreviewPlayer } from './MediaPreviewPlayer'

interface PreviewedFile {
  name: string
  path: string
}

interface MediaPreviewDialogProps {
  /** A video; null while there is nothing to preview. */
  file: PreviewedFile | null
  /** The list that it is from. The user may turn to the others. */
  files?: readonly PreviewedFile[]
  onClose(): void
}

export function MediaPreviewDialog({ file, files = [], onClose }: MediaPreviewDialogProps) {
  const popup = useRef<HTMLDivElement>(null)
  const [opened, setOpened] = useState(file)
  // Stays while the dialog fades out.
  const [shown, setShown] = useState(file)
  if (file?.path !== opened?.path) {
    setOpened(file)
    if (file) setShown(file)
  }
  // A list may name a video twice, as for two accounts.
  const all = [...new Map(files.map((one) => [one.path, one])).values()]
  const place = all.findIndex(({ path }) => path === shown?.path)

  function turnTo(next: number) {
    const neighbour = all[next]
    if (place < 0 || !neighbour) return
    setShown(neighbour)
    // There a button of the pager is switched off, which may have the focus.
    if (next === 0 || next === all.length - 1) popup.current?.focus()
  }
  function onKeyDown(event: KeyboardEvent) {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    const isPause = event.key === ' ' && event.target === popup.current
    // The player moves in the video with the arrows while it has the focus.
    if ((!step && !isPause) || event.target instanceof HTMLVideoElement) return
    event.preventDefault()
    event.stopPropagation() // else a canvas below moves its steps
    if (step) return turnTo(place + step)
    const video = popup.current?.querySelector('video')
    if (video?.paused) video.play().catch(() => {})
    else video?.pause()
  }

  return (
    <Dialog open={file !== null} onOpenChange={onClose}>
      <DialogPopup
        ref={popup}
        // Alone, the player has the keys to itself.
        initialFocus={all.length > 1 ? popup : undefined}
        className="sm:w-auto sm:min-w-96 sm:max-w-[92vw]"
        onKeyDown={onKeyDown}
      >
        <DialogHeader>
          <DialogTitle title={shown?.name} className="w-0 min-w-full truncate">
            {shown?.name}
          </DialogTitle>
        </DialogHeader>
        <DialogPanel className="grid gap-3">
          {shown && <MediaPreviewPlayer key={shown.path} path={shown.path} />}
          {place >= 0 && all.length > 1 && (
            <Pager
              label={`${place + 1}/${all.length}`}
              currentPage={place + 1}
              totalPages={all.length}
              onPageChange={(page) => turnTo(page - 1)}
            />
          )}
        </DialogPanel>
      </DialogPopup>
    </Dialog>
  )
}

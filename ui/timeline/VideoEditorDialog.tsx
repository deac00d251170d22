import { X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { baseName } from '../kit/format'
import { Dialog, DialogClose, DialogPopup, DialogTitle } from '../kit/overlays/Dialog'
import { EditorVideoTabs } from './EditorVideoTab'

interface VideoEditorDialogProps<Video> {
  videos: Video[]
  /** The video that is edited; null while none is. */
  activePath: string | null
  onActivePathChange(path: string | null): void
  isEdited(video: Video): boolean
  /** Stands beside the tabs. */
  action?(video: Video): ReactNode
  children(video: Video): ReactNode
}

/** Edits the videos of a project, one at a time, over the whole window. */
export function VideoEditorDialog<Video extends { path: string }>({
  videos,
  activePath,
  onActivePathChange,
  isEdited,
  action,
  children,
}: VideoEditorDialogProps<Video>) {
  const { t } = useTranslation()
  // Stays while the dialog fades out.
  const [shownPath, setShownPath] = useState(activePath)
  if (activePath && activePath !== shownPath) setShownPath(activePath)
  const video = videos.find(({ path }) => path === shownPath)

  return (
    <Dialog
      open={activePath !== null && !!video}
      onOpenChange={() => onActivePathChange(null)}
      disablePointerDismissal // a drag may end beside it
    >
      <DialogPopup
        showCloseButton={false}
        bottomStickOnMobile={false}
        // Unlike other dialogs, it stays in sight under a question.
        className="h-[90dvh] max-w-[96vw] overflow-hidden opacity-100 data-nested-dialog-open:brightness-50 sm:scale-100"
      >
        {video && (
          <>
            <DialogTitle className="sr-only">{baseName(video.path)}</DialogTitle>
            <div className="flex items-center gap-2 border-b px-3 py-1.5">
              <EditorVideoTabs
                videos={videos}
                active={video}
                isEdited={isEdited}
                onSelect={onActivePathChange}
              />
              {action?.(video)}
              <DialogClose
                aria-label={t('editWorkflow.close')}
                render={<Button variant="outline" size="icon" className="rounded-full" />}
              >
                <X />
              </DialogClose>
            </div>
            {children(video)}
          </>
        )}
      </DialogPopup>
    </Dialog>
  )
}

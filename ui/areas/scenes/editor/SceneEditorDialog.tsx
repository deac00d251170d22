import { RotateCcw, X } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { type EditToolId, videoEditedTools } from '../../../../common/sceneEdits'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { Dialog, DialogClose, DialogPopup, DialogTitle } from '../../../kit/overlays/Dialog'
import { useSceneDetectorStore } from '../sceneWork'
import { EditorVideoTab } from './EditorVideoTab'
import { SceneEditorBody } from './SceneEditorBody'
import { ScrollRow } from './ScrollRow'

interface SceneEditorDialogProps {
  /** The video that is edited; null while none is. */
  activePath: string | null
  onActivePathChange(path: string | null): void
}

/** Edits the videos of the project, one at a time, over the whole window. */
export function SceneEditorDialog({ activePath, onActivePathChange }: SceneEditorDialogProps) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  const [tool, setTool] = useState<EditToolId>('trim')
  const [isResetting, setResetting] = useState(false)
  // Stays while the dialog fades out.
  const [shownPath, setShownPath] = useState(activePath)
  if (activePath && activePath !== shownPath) setShownPath(activePath)
  const video = state.videos.find(({ path }) => path === shownPath)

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
              <ScrollRow>
                {state.videos.map((one) => (
                  <EditorVideoTab
                    key={one.path}
                    path={one.path}
                    active={one === video}
                    edited={videoEditedTools(one).length > 0}
                    onSelect={onActivePathChange}
                  />
                ))}
              </ScrollRow>
              <Button variant="ghost" disabled={state.busy} onClick={() => setResetting(true)}>
                <RotateCcw />
                {t('editWorkflow.reset')}
              </Button>
              <DialogClose
                aria-label={t('editWorkflow.close')}
                render={<Button variant="outline" size="icon" className="rounded-full" />}
              >
                <X />
              </DialogClose>
            </div>
            <SceneEditorBody
              key={`${video.path} ${video.fault}`} // its file may come back
              video={video}
              tool={tool}
              onToolChange={setTool}
              onOpen={onActivePathChange}
            />
            <Confirmation
              open={isResetting}
              onOpenChange={setResetting}
              title={t('editWorkflow.resetTitle')}
              description={t('editWorkflow.resetDesc')}
              cancel={t('editWorkflow.cancel')}
            >
              <Button
                variant="destructive"
                onClick={() => {
                  setResetting(false)
                  actions.handleResetVideo(video.path)
                }}
              >
                {t('editWorkflow.resetConfirm')}
              </Button>
            </Confirmation>
          </>
        )}
      </DialogPopup>
    </Dialog>
  )
}

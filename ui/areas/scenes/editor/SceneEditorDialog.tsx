/*
 * Puts the scene editor into the full-window video dialog, and adds a reset that has to be
 * confirmed. The dialog picks the video to show and hands it to the body, whose key is made of
 * path and fault, so a change of either builds the body anew. What should outlast that, such as
 * the chosen tool, is held here instead.
 */
import { RotateCcw } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { type EditToolId, videoEditedTools } from '../../../../common/scenes/edits'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { VideoEditorDialog } from '../../../timeline/VideoEditorDialog'
import { isLocked } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'
import { SceneEditorBody } from './SceneEditorBody'

interface SceneEditorDialogProps {
  /** The video that is edited; null while none is. */
  activePath: string | null
  /**
   * Also given to the body as its onOpen, so opening another video from there takes the same way.
   */
  onActivePathChange(path: string | null): void
}

/** Edits the videos of the project, one at a time, over the whole window. */
export function SceneEditorDialog(props: SceneEditorDialogProps) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  // Kept above the keyed body, so the same tool stays open when the user goes on to another video.
  const [tool, setTool] = useState<EditToolId>('trim')
  // The button in the dialog's action sets this, and the confirmation beside the body reads it.
  const [isResetting, setResetting] = useState(false)
  return (
    <VideoEditorDialog
      {...props}
      videos={state.videos}
      isEdited={(video) => videoEditedTools(video).length > 0}
      action={({ path }) => (
        <Button variant="ghost" disabled={isLocked(state, path)} onClick={() => setResetting(true)}>
          <RotateCcw />
          {t('editWorkflow.reset')}
        </Button>
      )}
    >
      {(video) => (
        <>
          <SceneEditorBody
            key={`${video.path} ${video.fault}`} // its file may come back
            video={video}
            tool={tool}
            onToolChange={setTool}
            onOpen={props.onActivePathChange}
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
                // Closes the question first, then resets the video that is shown.
                setResetting(false)
                actions.handleResetVideo(video.path)
              }}
            >
              {t('editWorkflow.resetConfirm')}
            </Button>
          </Confirmation>
        </>
      )}
    </VideoEditorDialog>
  )
}

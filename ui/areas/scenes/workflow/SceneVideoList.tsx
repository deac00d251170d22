import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { isEdited } from '../sceneList'
import { SceneVideoCard } from './SceneVideoCard'
import { useSceneWorkflow } from './sceneWorkflow'

export function SceneVideoList() {
  const { t } = useTranslation()
  const { state, actions, openEditor } = useSceneWorkflow()
  /** The user is asked before their edits go with the video. */
  const [asked, ask] = useState<string | null>(null)

  function remove(path: string) {
    focusNeighbour(path)
    actions.handleRemoveVideo(path)
  }

  return (
    <>
      <ul className={`grid grid-cols-1 gap-1 p-2 ${CANVAS_LIST}`}>
        {state.videos.map((video) => (
          <SceneVideoCard
            key={video.path}
            video={video}
            busy={state.busy}
            onEdit={openEditor}
            onRemove={isEdited(video) ? ask : remove}
          />
        ))}
      </ul>
      <Confirmation
        open={asked !== null}
        onOpenChange={() => ask(null)}
        title={t('editWorkflow.removeTitle')}
        description={t('editWorkflow.resetDesc')}
        cancel={t('editWorkflow.cancel')}
      >
        <Button
          variant="destructive"
          disabled={state.busy}
          onClick={() => {
            if (asked !== null) remove(asked)
            ask(null)
          }}
        >
          {t('editWorkflow.removeConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}

/** Lets the keyboard go on beside the row that is about to be removed. */
function focusNeighbour(path: string) {
  const row = document.querySelector(`li[data-path="${CSS.escape(path)}"]`)
  const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
  const target = neighbour?.querySelector<HTMLElement>('button:last-child')
  setTimeout(() => (target ? target.focus() : focusNode('videos'))) // once the dialog has gone
}

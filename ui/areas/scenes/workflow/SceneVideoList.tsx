/*
 * Renders the list of videos with what is known about each and how far it has come. The list
 * component gets the videos, the check for edits and the handlers; `Prospect` fills in the line
 * under each name from the workflow context.
 */
import { useTranslation } from 'react-i18next'
import { outputSize } from '../../../../common/scenes/crop'
import { hasKeptPart } from '../../../../common/scenes/edits'
import { DoneMark } from '../../../project/exportWorkflow/VideoCard'
import { VideoList } from '../../../project/exportWorkflow/VideoList'
import { formatTimecode } from '../../../timeline/times'
import { isEdited } from '../work/sceneList'
import type { SceneVideo } from '../work/sceneVideo'
import { useSceneWorkflow } from './sceneWorkflow'

/**
 * Hands over `isEdited` and the text on what would be lost, since removing an edited video is
 * confirmed first, while others go at once.
 */
export function SceneVideoList() {
  const { t } = useTranslation()
  const { state, actions, openEditor } = useSceneWorkflow()
  return (
    <VideoList
      videos={state.videos}
      edit={t('editWorkflow.cardEdit')}
      isEdited={isEdited}
      loss={t('editWorkflow.resetDesc')}
      onEdit={openEditor}
      onRemove={({ path }) => actions.handleRemoveVideo(path)}
    >
      {(video) => <Prospect video={video} />}
    </VideoList>
  )
}

/** How long and how large, and whether it was edited. */
function Prospect({ video }: { video: SceneVideo }) {
  const { t } = useTranslation()
  const { state, plan } = useSceneWorkflow()
  const { durationSecs, width, height, edits } = video
  const size = width && height ? outputSize(edits, width, height) : null
  // Unknown facts turn into false or null and drop out here, so a video not measured yet shows no
  // empty separator.
  const facts = [
    durationSecs !== undefined && formatTimecode(durationSecs),
    size && `${size.width}x${size.height}`,
  ].filter(Boolean)
  // The first state that fits wins: detection, then exported, then nothing kept, then edited.
  // `plan.done` is searched by identity, so the plan has to hold the same video objects as the
  // list.
  return (
    <>
      {facts.length > 0 && <span>{facts.join(' · ')}</span>}
      {state.detections.has(video.path) ? (
        <span>{t('editWorkflow.detecting')}</span>
      ) : plan.done.includes(video) ? (
        <DoneMark>{t('exportWorkflow.exported')}</DoneMark>
      ) : !hasKeptPart(video) ? (
        <span className="truncate text-destructive-foreground">
          {t('editWorkflow.nothingKept')}
        </span>
      ) : isEdited(video) ? (
        <DoneMark>{t('editWorkflow.cardEdited')}</DoneMark>
      ) : (
        <span>{t('editWorkflow.noEdits')}</span>
      )}
    </>
  )
}

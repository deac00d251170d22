/*
 * Frames the cut editor as step 3 of the page, with a guide that shows itself until it has been
 * closed once. The parent owns which video is open: a tab reports its path through `onOpen`, and
 * the new `video` comes back as a prop. Whether the guide shows is kept here, and that it was
 * closed is remembered beyond this component.
 */
import { CircleQuestionMark } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { z } from 'zod'
import { Button } from '../../../kit/controls/Button'
import { recall, remember } from '../../../kit/remember'
import { EditorVideoTabs } from '../../../timeline/EditorVideoTab'
import { isEdited } from '../work/sceneList'
import type { SceneVideo } from '../work/sceneVideo'
import { SceneCutEditor } from './SceneCutEditor'
import { SceneEditorGuide } from './SceneEditorGuide'
import { StepCard } from './StepCard'

/** Holds "1" once the user has read the guide. */
const GUIDE_KEY = 'quorvane:sceneEditorGuideSeen'

interface CutEditorCardProps {
  /** Those that have cuts; at least one. */
  videos: SceneVideo[]
  video: SceneVideo
  onOpen(path: string): void
}

/** Shows the scenes of one video at a time, and changes where it is cut. */
export function CutEditorCard({ videos, video, onOpen }: CutEditorCardProps) {
  const { t } = useTranslation()
  // Read once, on the first render. A stored value that does not fit the schema becomes null,
  // which shows the guide.
  const [showsGuide, setGuide] = useState(
    () => recall(GUIDE_KEY, z.string().nullable().catch(null)) !== '1',
  )
  // Opening the guide again leaves the mark in place, so it stays closed the next time.
  function closeGuide() {
    remember(GUIDE_KEY, '1')
    setGuide(false)
  }
  // The editor's key joins path and fault, so a change of either mounts it anew and drops the
  // selected scene and the player of the former video.
  return (
    <StepCard
      step={3}
      title={t('sceneDetector.editorTitle')}
      hint={t('sceneDetector.editorHint')}
      action={
        !showsGuide && (
          <Button variant="ghost" size="sm" onClick={() => setGuide(true)}>
            <CircleQuestionMark />
            {t('sceneDetector.guideReopen')}
          </Button>
        )
      }
    >
      {showsGuide && <SceneEditorGuide onClose={closeGuide} />}
      {videos.length > 1 && (
        <div className="flex">
          <EditorVideoTabs videos={videos} active={video} isEdited={isEdited} onSelect={onOpen} />
        </div>
      )}
      <SceneCutEditor key={`${video.path} ${video.fault}`} video={video} />
    </StepCard>
  )
}

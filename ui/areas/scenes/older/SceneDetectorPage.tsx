/*
 * Switches between the list of saved clips and the steps that make new ones. The switch is the
 * `isCreating` atom of `sceneWork`, not state of this page. `Steps` lays out the cards, chooses
 * which video is open in the editor, and wraps undo and redo so that the editor follows what they
 * change.
 */
import { useAtom } from '@xstate/store-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { BackButton } from '../../../kit/controls/BackButton'
import { useNews, useWork } from '../../../project/work'
import { UndoRedoBar } from '../../../timeline/UndoRedoBar'
import { sceneWork, useSceneDetectorStore } from '../work/sceneWork'
import { CutEditorCard } from './CutEditorCard'
import { DetectStepCard } from './DetectStepCard'
import { SceneClipResults } from './SceneClipResults'
import { SourceVideosCard } from './SourceVideosCard'
import { SplitStepCard } from './SplitStepCard'

/** The videos of the scene workflow, cut in steps that follow each other down the page. */
export function SceneDetectorPage() {
  const { t } = useTranslation()
  const { isCreating, phase } = useWork(sceneWork)
  useNews(sceneWork)
  // `phase` is read here without subscribing, so work that is already busy opens the steps when
  // the page mounts. Going back to the list during a run therefore works: the effect does not run
  // again and undo it.
  useEffect(() => {
    if (phase.get() === 'busy') isCreating.set(true) // begun in the workflow
  }, [phase, isCreating])
  return (
    <HeaderContent
      title={t('tools.sceneDetector.name')}
      description={t('tools.sceneDetector.description')}
    >
      {useAtom(isCreating) ? (
        <Steps onBack={() => isCreating.set(false)} />
      ) : (
        <SceneClipResults onCreate={() => isCreating.set(true)} />
      )}
    </HeaderContent>
  )
}

function Steps({ onBack }: { onBack(): void }) {
  const { t } = useTranslation()
  const { state, history } = useSceneDetectorStore()
  const { videos, summary, detections } = state
  const [activePath, open] = useState<string | null>(null)
  // An empty list of cuts counts as well: such a video has been through detection and is one
  // single scene.
  const cutVideos = videos.filter(({ cuts }) => cuts)
  // The remembered path may belong to a video that has since been removed or lost its cuts. The
  // first video with cuts takes its place, and with none the editor is left out.
  const active = cutVideos.find(({ path }) => path === activePath) ?? cutVideos[0]

  /** The user is to see what has changed. */
  const step = (take: () => string[]) => () => {
    // Undo and redo return the paths of the videos that they changed. If b and c changed while a
    // is open, b is opened; if c is open, it stays.
    const changed = take()
    if (changed[0] && !changed.includes(active?.path ?? '')) open(changed[0])
  }
  // No stepping back or forth while a detection is listed.
  const canStep = detections.size === 0
  // The editor card is step 3 when it is there, so saving is step 4 with it and step 3 without it.
  return (
    <div className="grid grid-cols-1 gap-4">
      <BackButton onClick={onBack}>{t('sceneDetector.backToList')}</BackButton>
      <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-2">
        <SourceVideosCard />
        <DetectStepCard
          steps={
            <UndoRedoBar
              canUndo={history.canUndo && canStep}
              canRedo={history.canRedo && canStep}
              onUndo={step(history.handleUndo)}
              onRedo={step(history.handleRedo)}
            />
          }
        />
      </div>
      {active && <CutEditorCard videos={cutVideos} video={active} onOpen={open} />}
      <SplitStepCard step={active ? 4 : 3} />
      {summary && <SceneClipResults />}
    </div>
  )
}

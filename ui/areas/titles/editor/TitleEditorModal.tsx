import { useState } from 'react'
import { VideoEditorDialog } from '../../../timeline/VideoEditorDialog'
import { TimeLimitContext } from '../work/timeLimit'
import { isVideoDesigned } from '../work/titleBatch'
import { useTitleCardStore } from '../work/titleWork'
import { ClipSelectionContext, useSelectedClip } from './clips/clipSelection'
import { type TitleSection, TitleSections } from './TitleSections'
import { TitleWorkbench } from './TitleWorkbench'
import { useLayerSelection } from './useLayerSelection'
import { useTitleDesign } from './useTitleDesign'

interface TitleEditorModalProps {
  /** The video whose title is edited, which is also the selected one; null while none is. */
  activePath: string | null
  onActivePathChange(path: string | null): void
}

/** Designs the titles of all videos, and what each of them says. */
export function TitleEditorModal(props: TitleEditorModalProps) {
  const { state } = useTitleCardStore()
  const [section, setSection] = useState<TitleSection>('templates')
  const { selected, select: selectLayers } = useLayerSelection(useTitleDesign().design)
  const clips = useSelectedClip(selectLayers, setSection)
  function select(ids: string[]) {
    clips.forget()
    selectLayers(ids)
  }
  /** The shown video was opened by a step back or forth. */
  const [isStepping, setStepping] = useState(false)
  const open = (isStep: boolean) => (path: string | null) => {
    setStepping(isStep)
    props.onActivePathChange(path)
  }
  return (
    <VideoEditorDialog
      activePath={props.activePath}
      onActivePathChange={open(false)}
      videos={state.videos}
      isEdited={(video) => isVideoDesigned(state, video)}
    >
      {(video) => (
        <div className="flex min-h-0 grow">
          <TimeLimitContext value={state.timeLimit}>
            <ClipSelectionContext value={clips.selection}>
              <TitleSections
                section={section}
                onSectionChange={setSection}
                layerId={selected.at(-1)}
              />
              <TitleWorkbench
                key={`${video.path} ${video.fault}`} // its file may come back
                video={video}
                section={section}
                selected={selected}
                onSelect={select}
                onPick={(ids) => {
                  select(ids)
                  setSection('style')
                }}
                // In a text, the keys for a step take back what was typed there.
                isWriting={!isStepping}
                onOpen={open(true)}
                onDone={() => open(false)(null)}
                onGo={(way) => {
                  const next = state.videos[state.videos.indexOf(video) + way]
                  if (next) open(false)(next.path)
                }}
              />
            </ClipSelectionContext>
          </TimeLimitContext>
        </div>
      )}
    </VideoEditorDialog>
  )
}

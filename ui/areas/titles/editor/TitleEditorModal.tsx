import { useState } from 'react'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { VideoEditorDialog } from '../../../timeline/VideoEditorDialog'
import { isVideoDesigned } from '../titleBatch'
import { isFreeform } from '../titleTemplates'
import { useTitleCardStore } from '../titleWork'
import { type TitleSection, TitleSections } from './TitleSections'
import { TitleWorkbench } from './TitleWorkbench'
import { useLayerSelection } from './useLayerSelection'

interface TitleEditorModalProps {
  /** The video whose title is edited, which is also the selected one; null while none is. */
  activePath: string | null
  onActivePathChange(path: string | null): void
}

const NO_LAYERS = mergeFreeformConfig({ layers: [] })

/** Designs the title of all videos, and what each of them says. */
export function TitleEditorModal(props: TitleEditorModalProps) {
  const { state } = useTitleCardStore()
  const { sharedConfig } = state
  const [section, setSection] = useState<TitleSection>('templates')
  const design = isFreeform(sharedConfig) ? sharedConfig : NO_LAYERS
  const selection = useLayerSelection(design)

  return (
    <VideoEditorDialog
      {...props}
      videos={state.videos}
      isEdited={(video) => isVideoDesigned(sharedConfig, video)}
    >
      {(video) => (
        <div className="flex min-h-0 grow">
          <TitleSections
            section={section}
            onSectionChange={setSection}
            design={design}
            selected={selection.selected}
          />
          <TitleWorkbench
            key={`${video.path} ${video.fault}`} // its file may come back
            video={video}
            design={design}
            selection={selection}
            onPick={(ids) => {
              selection.select(ids)
              setSection('style')
            }}
          />
        </div>
      )}
    </VideoEditorDialog>
  )
}

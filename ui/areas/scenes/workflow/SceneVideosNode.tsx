import { Film, HardDriveDownload } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { AddMenu } from '../../../kit/canvas/AddMenu'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { CanvasEmptyHint, NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { MenuItem } from '../../../kit/overlays/Menu'
import { DRIVE_MIME_TYPES, MEDIA_EXTENSIONS, pickMediaFiles } from '../../../media/mediaFiles'
import { useOpenProject } from '../../../project/activeProject'
import { GeneratedVideoPicker } from '../../../project/outputs/GeneratedVideoPicker'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { type DriveImport, useDriveImport } from '../../drive/useDriveImport'
import { MAX_SCENE_VIDEOS } from '../sceneList'
import { SceneVideoList } from './SceneVideoList'
import { useSceneWorkflow } from './sceneWorkflow'

/** The videos that are cut and edited. */
export function SceneVideosNode() {
  const { t } = useTranslation()
  const { state, actions } = useSceneWorkflow()
  const { length } = state.videos
  const isFull = length >= MAX_SCENE_VIDEOS
  const add = actions.handleAddVideos
  const driveImport = useDriveImport(DRIVE_MIME_TYPES.video, add)
  return (
    <NodeFrame
      label={`${t('sceneWorkflow.tabVideos')} (${length}/${MAX_SCENE_VIDEOS})`}
      className="w-[480px]"
      actions={<AddVideos isFull={isFull} driveImport={driveImport} />}
    >
      <FileDropZone
        extensions={MEDIA_EXTENSIONS.video}
        disabled={isFull}
        onFiles={add}
        onNothingUsable={() => toast.error(t('sceneWorkflow.nothingUsable'))}
      >
        <NodeCard className="h-[448px] overflow-hidden">
          {length === 0 ? (
            <CanvasEmptyHint
              title={t('sceneWorkflow.emptyVideos')}
              hint={t('sceneWorkflow.emptyVideosHint')}
              onPress={async () => add(await pickMediaFiles('video'))}
            />
          ) : (
            <SceneVideoList />
          )}
        </NodeCard>
      </FileDropZone>
      <div className="absolute inset-x-1 top-full mt-2 text-sm">
        <DriveImportLine {...driveImport} className="text-sm" />
        {isFull && (
          <p className="text-muted-foreground">
            {t('sceneDetector.maxVideos', { max: MAX_SCENE_VIDEOS })}
          </p>
        )}
      </div>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

const OTHER_WORKFLOWS = ['batch', 'titled'] as const

/** Adds files of this computer, or from one of the other places, and removes all of them. */
function AddVideos({ isFull, driveImport }: { isFull: boolean; driveImport: DriveImport }) {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { state, actions } = useSceneWorkflow()
  const [isPicking, setPicking] = useState(false)
  const add = actions.handleAddVideos

  function clear() {
    actions.handleClearVideos()
    setTimeout(() => focusNode('videos')) // once the dialog has gone
  }

  return (
    <>
      <AddMenu
        label={t('workflow.addVideo')}
        onAdd={async () => add(await pickMediaFiles('video'))}
        isFull={isFull}
        isWaiting={driveImport.progress !== null}
        clear={{
          title: t('workflow.clearTitleVideo'),
          count: state.videos.length,
          disabled: state.busy,
          onClear: clear,
        }}
      >
        <MenuItem disabled={isFull || driveImport.progress !== null} onClick={driveImport.start}>
          <HardDriveDownload />
          {t('workflow.addFromDrive')}
        </MenuItem>
        <MenuItem disabled={isFull} onClick={() => setPicking(true)}>
          <Film />
          {t('workflowOutputs.menu')}
        </MenuItem>
      </AddMenu>
      <GeneratedVideoPicker
        projectDir={dir}
        sources={OTHER_WORKFLOWS}
        addedPaths={state.videos.map(({ path }) => path)}
        onAdd={(path) => add([path])}
        open={isPicking}
        onOpenChange={setPicking}
      />
    </>
  )
}

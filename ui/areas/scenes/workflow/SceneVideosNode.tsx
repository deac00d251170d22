import { Film, HardDriveDownload } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { AddMenu } from '../../../kit/canvas/AddMenu'
import { CanvasHint } from '../../../kit/canvas/CanvasHint'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { CanvasEmptyHint, NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { MenuItem } from '../../../kit/overlays/Menu'
import { DRIVE_MIME_TYPES, MEDIA_EXTENSIONS, pickMediaFiles } from '../../../media/mediaFiles'
import { useOpenProject } from '../../../project/activeProject'
import { saveInBackground } from '../../../project/backgroundSaves'
import { GeneratedVideoPicker } from '../../../project/outputs/GeneratedVideoPicker'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { type DriveImport, useDriveImport } from '../../drive/useDriveImport'
import { MAX_SCENE_VIDEOS } from '../sceneList'
import { addSceneVideos } from '../sceneWork'
import { SceneVideoList } from './SceneVideoList'
import { useSceneWorkflow } from './sceneWorkflow'

/** The videos that are cut and edited. */
export function SceneVideosNode() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { state, actions } = useSceneWorkflow()
  const { length } = state.videos
  const isFull = length >= MAX_SCENE_VIDEOS
  const add = actions.handleAddVideos
  const driveImport = useDriveImport(DRIVE_MIME_TYPES.video, (paths) =>
    saveInBackground({
      projectDir: dir,
      name: `scene videos ${paths}`,
      text: JSON.stringify(paths),
      store: (latestDir, latest) => addSceneVideos(latestDir, JSON.parse(latest)),
    }),
  )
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
        <NodeCard className="h-[400px] overflow-hidden">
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
      <CanvasHint className="mt-3 w-full grid-cols-[1fr_auto] items-center" />
      <DriveImportLine {...driveImport} className="mt-2 px-1 text-sm empty:hidden" />
      {isFull && (
        <p className="mt-2 px-1 text-muted-foreground text-sm">
          {t('sceneDetector.maxVideos', { max: MAX_SCENE_VIDEOS })}
        </p>
      )}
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

import { Film, HardDriveDownload } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { AddMenu } from '../../kit/canvas/AddMenu'
import { FileDropZone } from '../../kit/canvas/FileDropZone'
import { ColoredSourceHandle } from '../../kit/canvas/handles'
import { CanvasEmptyHint, NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { focusNode } from '../../kit/canvas/useLeadToStep'
import { MenuItem } from '../../kit/overlays/Menu'
import { MEDIA_EXTENSIONS, pickMediaFiles } from '../../media/mediaFiles'
import { useOpenProject } from '../activeProject'
import type { OutputSource } from '../area'
import { GeneratedVideoPicker } from '../outputs/GeneratedVideoPicker'
import { useExportWorkflow } from './exportWorkflow'

interface VideosNodeProps {
  paths: string[]
  /** What stands behind their number, such as "/30". */
  most?: string
  /** It takes no more videos for now. */
  isClosed: boolean
  /** The other workflows whose videos it offers. */
  sources: readonly OutputSource[]
  driveImport: { progress: unknown; start(): void }
  onAdd(paths: string[]): void
  onClear(): void
  /** The list of the videos. */
  list: ReactNode
  /** Stands below it. */
  children: ReactNode
}

/** The videos of a workflow, and the ways to add some. */
export function VideosNode(props: VideosNodeProps) {
  const { paths, most = '', isClosed, onAdd, list, children } = props
  const { t } = useTranslation()
  const { texts } = useExportWorkflow()
  return (
    <NodeFrame
      label={`${t(`${texts}.tabVideos`)} (${paths.length}${most})`}
      className="w-[480px]"
      actions={<AddVideos {...props} />}
    >
      <FileDropZone
        extensions={MEDIA_EXTENSIONS.video}
        disabled={isClosed}
        onFiles={onAdd}
        onNothingUsable={() => toast.error(t('exportWorkflow.nothingUsable'))}
      >
        <NodeCard className="h-[400px] overflow-hidden">
          {paths.length === 0 ? (
            <CanvasEmptyHint
              title={t('exportWorkflow.emptyVideos')}
              hint={t(`${texts}.emptyVideosHint`)}
              onPress={async () => onAdd(await pickMediaFiles('video'))}
            />
          ) : (
            list
          )}
        </NodeCard>
      </FileDropZone>
      {children}
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

/** Adds files of this computer, or from one of the other places, and removes all of them. */
function AddVideos(props: VideosNodeProps) {
  const { paths, isClosed, sources, driveImport, onAdd, onClear } = props
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { isBusy, hasWork } = useExportWorkflow()
  const [isPicking, setPicking] = useState(false)
  const isImporting = driveImport.progress !== null

  function clear() {
    onClear()
    setTimeout(() => focusNode('videos')) // once the dialog has gone
  }

  return (
    <>
      <AddMenu
        label={t('workflow.addVideo')}
        onAdd={async () => onAdd(await pickMediaFiles('video'))}
        isFull={isClosed}
        isWaiting={isImporting}
        clear={{
          title: t('workflow.clearTitleVideo'),
          loss: hasWork ? t('exportWorkflow.clearLoss') : undefined,
          count: paths.length,
          disabled: isBusy,
          onClear: clear,
        }}
      >
        <MenuItem disabled={isClosed || isImporting} onClick={driveImport.start}>
          <HardDriveDownload />
          {t('workflow.addFromDrive')}
        </MenuItem>
        <MenuItem disabled={isClosed} onClick={() => setPicking(true)}>
          <Film />
          {t('workflowOutputs.menu')}
        </MenuItem>
      </AddMenu>
      <GeneratedVideoPicker
        projectDir={dir}
        sources={sources}
        addedPaths={paths}
        onAdd={onAdd}
        open={isPicking}
        onOpenChange={setPicking}
      />
    </>
  )
}

/*
 * Shows the first step of a workflow: the list of its videos, or a hint to pick some while there
 * are none. Videos come in through the menu, by dropping files or through the hint, and all three
 * end in the same `onAdd`. The list itself is made by the caller; this node needs the paths only
 * for their number and for the menu.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { FileDropZone } from '../../kit/canvas/FileDropZone'
import { ColoredSourceHandle } from '../../kit/canvas/handles'
import { CANVAS_COLUMN } from '../../kit/canvas/markers'
import { CanvasEmptyHint, NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { WorkflowResetButton } from '../../kit/canvas/WorkflowResetButton'
import { MEDIA_EXTENSIONS, pickMediaFiles } from '../../media/mediaFiles'
import type { OutputSource } from '../area'
import { AddVideosMenu } from '../outputs/AddVideosMenu'
import { useStepTexts } from '../useStepTexts'
import { useExportWorkflow } from './exportWorkflow'

interface VideosNodeProps {
  /**
   * Their number and `most` form the label: 3 paths and "/30" give "(3/30)", and without `most` it
   * is "(3)".
   */
  paths: string[]
  /** What stands behind their number, such as "/30". */
  most?: string
  /** It takes no more videos for now. */
  isClosed: boolean
  /** The other workflows whose videos it offers. */
  sources: readonly OutputSource[]
  driveImport: { progress: unknown; start(): void }
  /**
   * Gets only the paths to add, not the whole new list.
   */
  onAdd(paths: string[]): void
  onClear(): void
  /** The list of the videos. */
  list: ReactNode
  /** What is to be said of them, below it; as `VIDEOS_NOTE`. */
  children: ReactNode
}

/**
 * `empty:hidden` takes the note away when it has no content, as its border and padding would
 * otherwise leave a blank strip below the list.
 */
export const VIDEOS_NOTE = 'border-t px-4 py-2.5 text-muted-foreground text-sm empty:hidden'

/** The videos of a workflow, and the ways to add some. */
export function VideosNode(props: VideosNodeProps) {
  const { paths, most = '', isClosed, onAdd, list, children } = props
  const { t } = useTranslation()
  // `hasWork` decides whether clearing the list comes with a text about what is lost; without work
  // `loss` stays undefined. `isBusy` blocks the clearing, whereas adding by menu or drop depends
  // on `isClosed`.
  const { texts, hasWork, isBusy } = useExportWorkflow()
  return (
    <NodeFrame
      label={`${t(`${texts}.tabVideos`)} (${paths.length}${most})`}
      step={useStepTexts(`${texts}.step1`)}
      actions={
        <>
          <WorkflowResetButton />
          <AddVideosMenu
            paths={paths}
            isClosed={isClosed}
            sources={props.sources}
            driveImport={props.driveImport}
            onAdd={onAdd}
            clear={{
              loss: hasWork ? t('exportWorkflow.clearLoss') : undefined,
              disabled: isBusy,
              onClear: props.onClear,
            }}
          />
        </>
      }
    >
      <FileDropZone
        takes="video"
        extensions={MEDIA_EXTENSIONS.video}
        disabled={isClosed}
        onFiles={onAdd}
      >
        <NodeCard className={`overflow-hidden ${CANVAS_COLUMN}`}>
          {paths.length === 0 ? (
            <CanvasEmptyHint
              isStart
              title={t('exportWorkflow.emptyVideos')}
              hint={t(`${texts}.emptyVideosHint`)}
              onPress={async () => onAdd(await pickMediaFiles('video'))}
            />
          ) : (
            list
          )}
          {children}
        </NodeCard>
      </FileDropZone>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

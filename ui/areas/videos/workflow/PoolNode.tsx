/*
 * Draws one pool of the workflow as a canvas node: its list of clips or voice-overs, the menus
 * that fill it, and a preview. Files that are picked or dropped go through one add function to the
 * media pool, while Drive imports take a path of their own. The pool sends the items back through
 * its context, so the node holds no copy and keeps just the previewed item itself. The kind of
 * pool, video or audio, decides the accepted files, the menu and the look of the rows.
 */
import type { Node, NodeProps } from '@xyflow/react'
import { useCallback, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../../common/projects'
import { isVideoPoolKey, type PoolItem, type PoolKey } from '../../../../common/videos'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { focusNeighbour } from '../../../kit/canvas/focusNeighbour'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import type { Above } from '../../../kit/canvas/placeSteps'
import { AddMediaMenu } from '../../../media/AddMediaMenu'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { MEDIA_EXTENSIONS, pickMediaFiles, playedFile } from '../../../media/mediaFiles'
import { AddVideosMenu } from '../../../project/outputs/AddVideosMenu'
import type { VideoNote } from '../../../project/outputs/GeneratedVideos'
import { DriveImportLine } from '../../drive/DriveImportLine'
import type { DriveImport } from '../../drive/useDriveImport'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import { VoicePickerDialog } from '../../voice/VoicePickerDialog'
import { useVoiceWords } from '../../voice/voiceWords'
import { addToPool, addToPoolOf } from '../work/addToPool'
import { PoolEmptyState } from './PoolEmptyState'
import { PoolItemRow } from './PoolItemRow'
import { GENERATOR_SECTIONS } from './sections'
import { useMediaPool, useVideoWorkflow } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/**
 * The other places in the project that the menu for videos offers as sources.
 */
const OTHER_VIDEOS = ['edited', 'composed', 'downloaded'] as const

/**
 * PoolNode reads just poolKey and color; above is set by the canvas where it builds the steps.
 */
export type PoolNodeType = Node<{ poolKey: PoolKey; color: string; above?: Above }>

/** The clips for one section of the videos, or its voice-overs. */
export function PoolNode({ data: { poolKey, color } }: NodeProps<PoolNodeType>) {
  const { t } = useTranslation()
  const { id, mediaPoolRef } = useVideoWorkflow()
  const items = useMediaPool(({ pools }) => pools[poolKey])
  const words = useVoiceWords(id)
  const list = useShownEnd(poolKey, items)
  // Holds the pool item and not its file; playedFile turns it into what the dialog plays. Null
  // keeps the dialog closed.
  const [previewed, setPreviewed] = useState<PoolItem | null>(null)
  // Passed on to the drop zone, the file picker, the Drive import and each row, so that all of
  // them agree on the kind.
  const type = isVideoPoolKey(poolKey) ? 'video' : 'audio'

  const add = (paths: string[]) => addToPool(mediaPoolRef, poolKey, paths)
  // An import hands over a directory together with its paths, so these go to addToPoolOf and not
  // through the mediaPoolRef of this render.
  const driveImport = useProjectDriveImport(type, poolKey, (latestDir, paths) =>
    addToPoolOf(latestDir, poolKey, paths),
  )
  // Kept the same between renders, since PoolItemRow is memoized and a new function would render
  // each row of a long list again.
  const remove = useCallback(
    (id: string) => {
      // Has to come before the removal: the pressed button goes with its row, and the keyboard
      // focus would be lost with it.
      focusNeighbour(poolKey)
      mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key: poolKey, ids: [id] })
    },
    [mediaPoolRef, poolKey],
  )

  return (
    <NodeFrame
      color={color}
      label={`${t(`workflow.tabs.${poolKey}`)} (${items.length})`}
      actions={<AddClips poolKey={poolKey} onAdd={add} driveImport={driveImport} />}
    >
      <FileDropZone takes={type} extensions={MEDIA_EXTENSIONS[type]} onFiles={add}>
        {/* Two below each other fill the window, with what stands above, between and below them. */}
        <NodeCard className="h-[max(168px,(var(--window)-168px)/2)] overflow-hidden">
          {items.length === 0 ? (
            <PoolEmptyState
              poolKey={poolKey}
              onPress={async () => add(await pickMediaFiles(type))}
            />
          ) : (
            <ul
              ref={list}
              className={`grid min-h-0 grow grid-cols-1 content-start gap-0.5 p-2 ${CANVAS_LIST}`}
            >
              {items.map((item) => (
                <PoolItemRow
                  key={item.id}
                  item={item}
                  type={type}
                  words={words.get(item.fileName)}
                  onRemove={remove}
                  onPreview={setPreviewed}
                />
              ))}
            </ul>
          )}
          <DriveImportLine
            {...driveImport}
            className="not-empty:border-t not-empty:px-4 not-empty:py-2"
          />
        </NodeCard>
      </FileDropZone>
      <TargetHandle position="left" />
      <ColoredSourceHandle position="right" stroke={color} />
      <MediaPreviewDialog
        file={previewed && playedFile(previewed)}
        files={items.map(playedFile)}
        onClose={() => setPreviewed(null)}
      />
    </NodeFrame>
  )
}

/** For a list that shows what was just added at its end. */
function useShownEnd(poolKey: PoolKey, items: PoolItem[]) {
  // Compares the number of items with the one last seen and scrolls just when it has grown.
  const { arrivals } = useVideoWorkflow()
  const list = useRef<HTMLUListElement>(null)
  // Starting at 0 makes the first effect scroll where files had arrived for this pool. Otherwise 5
  // items start as 5 seen, and the list opens at its top.
  const shown = useRef(arrivals.get().has(poolKey) ? 0 : items.length)
  useEffect(() => {
    // The list is not mounted while the pool is empty, hence the optional call.
    if (items.length > shown.current) list.current?.scrollTo({ top: list.current.scrollHeight })
    // Also follows the number down. After 8 items become 7, adding one makes 8 > 7 and scrolls
    // again; with 8 kept, it would not.
    shown.current = items.length
  }, [items.length])
  return list
}

/** Whoever deals clips out to the sections sees which have found their place. */
function useNotes(poolKey: PoolKey) {
  // Returns a function that the menu calls for each file. It closes over the current pools, so a
  // clip placed elsewhere gets its note with the next render.
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const pools = useMediaPool((context) => context.pools)
  return ({ path }: ProjectFile): VideoNote | undefined => {
    // The pool being filled is left out, as the menu gets its paths separately. Files are matched
    // by their original path, since that is what the menu lists.
    const places = GENERATOR_SECTIONS.filter(
      ({ video }) =>
        video !== poolKey && pools[video].some(({ originalPath }) => originalPath === path),
    )
    if (places.length === 0) return undefined
    // A file used in two other sections names both, with a comma between their labels.
    const names = places.map(({ key }) => t(`sections.${key}.label`)).join(', ')
    return { text: texts.alsoIn(names), takenBy: 'range' }
  }
}

interface AddClipsProps {
  poolKey: PoolKey
  /**
   * Takes paths from the menu, and from the voice picker in an audio pool.
   */
  onAdd(paths: string[]): void
  driveImport: DriveImport
}

/** Fills a pool from this computer or from other places, and empties it. */
function AddClips({ poolKey, ...menu }: AddClipsProps) {
  const { t } = useTranslation()
  const { mediaPoolRef } = useVideoWorkflow()
  const items = useMediaPool(({ pools }) => pools[poolKey])
  const name = t(`workflow.tabs.${poolKey}`)
  const noteOf = useNotes(poolKey)

  // Sends all ids in one event, so the pool is emptied at once and not row by row.
  function onClear() {
    const ids = items.map(({ id }) => id)
    mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key: poolKey, ids })
  }

  // Videos need their paths and notes to mark what is already used; for sounds the count is
  // enough, and the picker for voices comes in its place.
  return isVideoPoolKey(poolKey) ? (
    <AddVideosMenu
      {...menu}
      name={name}
      step={poolKey}
      paths={items.map(({ originalPath }) => originalPath)}
      sources={OTHER_VIDEOS}
      noteOf={noteOf}
      clear={{ onClear }}
    />
  ) : (
    <AddMediaMenu
      {...menu}
      name={name}
      type="audio"
      step={poolKey}
      count={items.length}
      picker={(state) => <VoicePickerDialog onAdd={menu.onAdd} {...state} />}
      clear={{ onClear }}
    />
  )
}

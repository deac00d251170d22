/*
 * Shows the videos of the chosen account and takes in more by drop, by file picker or from a Drive
 * import. All ways of adding come from useAddVideos, which the parent calls once and hands in as
 * adding, so that its other controls share the same import. Below the notices, the card shows one
 * of three things: a text when there is no account, the rows, or an empty hint that opens the
 * picker. The rows keep track of the previewed file themselves, while adding and removing go
 * through the shared actions.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { focusNeighbour } from '../../../kit/canvas/focusNeighbour'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { CanvasEmptyHint, NodeCard } from '../../../kit/canvas/nodeParts'
import { GrowingRows } from '../../../kit/content/GrowingRows'
import { baseName } from '../../../kit/format'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { MEDIA_EXTENSIONS, pickMediaFiles } from '../../../media/mediaFiles'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import type { DraftVideo } from '../work/composeDraft'
import { handVideosOn, useTikTokWork } from '../work/tiktokWork'
import { AddNoticeLine } from './AddNoticeLine'
import { usePathOutWithTitle } from './outWithTitle'
import { ShareOut } from './ShareOut'
import { TikTokVideoRow } from './TikTokVideoRow'
import { UnassignedVideos } from './UnassignedVideos'
import { useActiveDraft } from './useActiveDraft'

/** The ways to add videos to what the chosen account is to post. */
export function useAddVideos() {
  // Everything returned here is bound to the account chosen at this render. The key of the Drive
  // import contains the profile id too, so each account has its own.
  const { actions } = useTikTokWork()
  const { profileId } = useActiveDraft()
  return {
    /** There is no account that could post them. */
    isClosed: profileId === '',
    driveImport: useProjectDriveImport('video', `tiktok videos ${profileId}`, (dir, paths) =>
      handVideosOn(dir, paths, profileId),
    ),
    // A single path is added even if it was posted before, while a larger pick is not: 1 path
    // gives evenPosted true, 3 paths give false. The promise is dropped on purpose, so callers
    // cannot wait for the end of it.
    onAdd: (paths: string[]) =>
      void actions.addVideos(profileId, paths, { evenPosted: paths.length === 1 }),
  }
}

interface TikTokVideoCardProps {
  /**
   * Has to be the result of useAddVideos from the parent, not of a second call in here.
   */
  adding: ReturnType<typeof useAddVideos>
  /** Sets the height. */
  className: string
  /** Stands above the list. */
  children?: ReactNode
}

/** What the chosen account is to post; more can be dropped here. */
export function TikTokVideoCard({ adding, className, children }: TikTokVideoCardProps) {
  const { t } = useTranslation()
  // The empty hint is marked as the place to start only if nothing else is at hand: no unassigned
  // videos, no rows, and missing videos as the blocker.
  const { unassigned, blocker, rows } = useTikTokWork()
  const { videos } = useActiveDraft()
  const { isClosed, driveImport, onAdd } = adding
  return (
    <FileDropZone
      takes="video"
      extensions={MEDIA_EXTENSIONS.video}
      disabled={isClosed}
      onFiles={onAdd}
    >
      <NodeCard className={`overflow-hidden ${className}`}>
        {children}
        <div className="hidden gap-1 border-b px-3 py-2 text-sm has-[p:not(:empty)]:grid">
          <UnassignedVideos />
          <AddNoticeLine />
          <ShareOut />
          <DriveImportLine {...driveImport} className="text-sm empty:hidden" />
        </div>
        {isClosed ? (
          <p className="m-auto text-muted-foreground text-sm">
            {unassigned > 0
              ? t('tiktokWorkflow.unassigned', { count: unassigned })
              : t('refactor.uploaderGate.title')}
          </p>
        ) : videos.length > 0 ? (
          <VideoRows videos={videos} />
        ) : (
          <CanvasEmptyHint
            title={t('workflow.emptyVideo')}
            hint={t('tiktokWorkflow.emptyVideosHint')}
            isStart={blocker === 'noVideos' && unassigned === 0 && rows.length === 0}
            onPress={async () => onAdd(await pickMediaFiles('video'))}
          />
        )}
      </NodeCard>
    </FileDropZone>
  )
}

/**
 * Lists the videos and owns the one preview dialog that they share. The list is keyed by the
 * account, so a switch builds it anew instead of carrying over how far it had grown.
 */
function VideoRows({ videos }: { videos: DraftVideo[] }) {
  const { actions } = useTikTokWork()
  const { profileId } = useActiveDraft()
  // The path of the file in the preview, or null while it is closed. The dialog also gets the
  // files of all rows.
  const [previewed, setPreviewed] = useState<string | null>(null)
  const isOutWithTitle = usePathOutWithTitle()
  return (
    <>
      <ul className={`grid min-h-0 grow grid-cols-1 content-start gap-0.5 p-2 ${CANVAS_LIST}`}>
        <GrowingRows key={profileId} rows={videos} end="li">
          {(video) => (
            <TikTokVideoRow
              key={video.id}
              video={video}
              isOutWithTitle={isOutWithTitle(video.path)}
              onPreview={() => setPreviewed(video.path)}
              onRemove={() => {
                // Comes before the removal, while the row still stands in the list and its
                // neighbour can be found.
                focusNeighbour('videos')
                actions.removeVideo(video.id)
              }}
            />
          )}
        </GrowingRows>
      </ul>
      <MediaPreviewDialog
        file={previewed === null ? null : fileAt(previewed)}
        files={videos.map(({ path }) => fileAt(path))}
        onClose={() => setPreviewed(null)}
      />
    </>
  )
}

/**
 * Makes a new object on every call, so the previewed file and its entry in the list match by path,
 * not by identity.
 */
const fileAt = (path: string) => ({ name: baseName(path), path })

import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { buttonBeside } from '../../kit/buttonBeside'
import { CANVAS_LIST } from '../../kit/canvas/markers'
import { focusNode } from '../../kit/canvas/useLeadToStep'
import { Button } from '../../kit/controls/Button'
import { Confirmation } from '../../kit/overlays/Confirmation'
import type { VideoFault } from '../../media/videoFiles'
import { useExportWorkflow } from './exportWorkflow'
import { VideoCard } from './VideoCard'

interface VideoListProps<Video> {
  videos: Video[]
  /** Says what the user can do with a video. */
  edit: string
  /** Says what the user loses with a video that they have worked on. */
  loss: string
  isEdited(video: Video): boolean
  onEdit(path: string): void
  onRemove(video: Video): void
  /** Says of a usable video what will become of it. */
  children(video: Video): ReactNode
}

/** The videos that the user works on. */
export function VideoList<Video extends { path: string; fault?: VideoFault }>({
  videos,
  edit,
  loss,
  isEdited,
  onEdit,
  onRemove,
  children,
}: VideoListProps<Video>) {
  const { t } = useTranslation()
  const { isBusy } = useExportWorkflow()
  const list = useNewestInView(videos)
  /** The user is asked before what they have made of it goes with the video. */
  const [asked, ask] = useState<Video | null>(null)

  function remove(video: Video) {
    focusNeighbour(video.path)
    onRemove(video)
  }

  return (
    <>
      <ul ref={list} className={`grid grow grid-cols-1 content-start gap-1 p-2 ${CANVAS_LIST}`}>
        {videos.map((video) => (
          <VideoCard
            key={video.path}
            path={video.path}
            fault={video.fault}
            edit={edit}
            isBusy={isBusy}
            onEdit={onEdit}
            onRemove={() => (isEdited(video) ? ask(video) : remove(video))}
          >
            {children(video)}
          </VideoCard>
        ))}
      </ul>
      <Confirmation
        open={asked !== null}
        onOpenChange={() => ask(null)}
        title={t('editWorkflow.removeTitle')}
        description={loss}
        cancel={t('editWorkflow.cancel')}
      >
        <Button
          variant="destructive"
          disabled={isBusy}
          onClick={() => {
            if (asked) remove(asked)
            ask(null)
          }}
        >
          {t('editWorkflow.removeConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}

/** Scrolls to the first of the videos that were just added, or at first to where the user goes on. */
function useNewestInView(videos: { path: string }[]) {
  const { untouched } = useExportWorkflow().plan
  const list = useRef<HTMLUListElement>(null)
  const known = useRef<Set<string> | null>(null)
  useLayoutEffect(() => {
    const before = known.current
    known.current = new Set(videos.map(({ path }) => path))
    const isNewest = ({ path }: { path: string }) =>
      before ? !before.has(path) : path === untouched[0]?.path
    const rows = [...(list.current?.children ?? [])] as HTMLElement[]
    const row = rows[videos.findIndex(isNewest)]
    if (list.current && row) list.current.scrollTop = row.offsetTop - (rows[0]?.offsetTop ?? 0)
  }, [videos, untouched])
  return list
}

/** Lets the keyboard go on beside the row that is about to be removed. */
function focusNeighbour(path: string) {
  const target = buttonBeside(document.querySelector(`li[data-path="${CSS.escape(path)}"]`))
  setTimeout(() => (target ? target.focus() : focusNode('videos'))) // once the dialog has gone
}

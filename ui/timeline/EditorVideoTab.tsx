/*
 * Draws a scrolling row of buttons, one for each video, and reports the path of the one that is
 * clicked. The row keeps no state: the caller says which video is active and which are edited. The
 * active button is scrolled to the middle of its row through its `ref`.
 */
import { FileName } from '../kit/content/FileName'
import { baseName } from '../kit/format'
import { LazyThumbnail } from '../media/LazyThumbnail'
import { EditedDot } from './EditedDot'
import { bringIntoView, ScrollRow } from './ScrollRow'

interface EditorVideoTabsProps<Video> {
  /**
   * Their paths serve as keys, so no two may be the same.
   */
  videos: Video[]
  /**
   * Compared by identity: a copy with the same path would leave every tab inactive.
   */
  active: Video
  isEdited(video: Video): boolean
  onSelect(path: string): void
}

/** The videos that can be edited. */
export const EditorVideoTabs = <Video extends { path: string }>({
  videos,
  active,
  isEdited,
  onSelect,
}: EditorVideoTabsProps<Video>) => (
  <ScrollRow>
    {videos.map((video) => (
      <EditorVideoTab
        key={video.path}
        path={video.path}
        active={video === active}
        edited={isEdited(video)}
        onSelect={onSelect}
      />
    ))}
  </ScrollRow>
)

interface EditorVideoTabProps {
  path: string
  active: boolean
  edited: boolean
  onSelect(path: string): void
}

/**
 * `bringIntoView` is the same function at every render, so React calls it when a tab appears or
 * becomes active, not each time it is drawn, and the user's own scrolling is left alone. An
 * inactive tab has no `aria-current` at all, since the styles ask only whether the attribute is
 * there.
 */
const EditorVideoTab = ({ path, active, edited, onSelect }: EditorVideoTabProps) => (
  <button
    type="button"
    ref={active ? bringIntoView : undefined}
    aria-current={active || undefined}
    className="focus-ring group flex h-9 max-w-80 shrink-0 items-center gap-2 rounded-lg border border-transparent ps-1 pe-2.5 text-muted-foreground text-sm hover:bg-accent aria-[current]:border-primary aria-[current]:text-foreground"
    onClick={() => onSelect(path)}
  >
    <span className="relative size-7 shrink-0 overflow-hidden rounded-md bg-muted opacity-60 group-hover:opacity-100 group-aria-[current]:opacity-100">
      <LazyThumbnail path={path} />
    </span>
    <FileName>{baseName(path)}</FileName>
    {/* Its place is kept, or all that follow would move with the first letter. */}
    <span className="flex w-1.5 shrink-0">{edited && <EditedDot />}</span>
  </button>
)

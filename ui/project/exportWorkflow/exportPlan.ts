/** What an export has to do, of the videos that can be used. */
export interface ExportPlan<Video = { path: string }> {
  /** New or changed, and the user has worked on them. */
  due: Video[]
  /** Never exported, and nobody has worked on them. */
  untouched: Video[]
  /** There as they are now. */
  done: Video[]
}

export function planExport<Video>(
  usable: Video[],
  exported: Video[],
  isReady: (video: Video) => boolean,
): ExportPlan<Video> {
  const open = usable.filter((video) => !exported.includes(video))
  return {
    due: open.filter(isReady),
    untouched: open.filter((video) => !isReady(video)),
    done: usable.filter((video) => exported.includes(video)),
  }
}

export const isAllDone = ({ due, untouched, done }: ExportPlan): boolean =>
  done.length > 0 && due.length + untouched.length === 0

/** What an export has to do, of the videos that can be used. */
export interface ExportPlan<Video = { path: string }> {
  /** New or changed, and the user has worked on them. */
  due: Video[]
  /** Never exported, and nobody has worked on them. */
  untouched: Video[]
  /** There as they are now. */
  done: Video[]
  /** What one press exports: where nothing is due, and others are there, also what nobody has worked on. */
  offered: Video[]
}

export function planExport<Video>(
  usable: Video[],
  exported: Video[],
  isReady: (video: Video) => boolean,
  hasContent: (video: Video) => boolean = () => true,
): ExportPlan<Video> {
  const isDone = new Set(exported)
  const open = usable.filter((video) => !isDone.has(video))
  const due = open.filter(isReady)
  const untouched = open.filter((video) => !isReady(video))
  const done = usable.filter((video) => isDone.has(video))
  const offered = due.length > 0 || done.length === 0 ? due : untouched.filter(hasContent)
  return { due, untouched, done, offered }
}

export const isAllDone = ({ due, untouched, done }: ExportPlan): boolean =>
  done.length > 0 && due.length + untouched.length === 0

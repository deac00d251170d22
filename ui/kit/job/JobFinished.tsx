import { FolderOpen, Play } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { fireConfetti } from '../brand/fireConfetti'
import { CANVAS_LIST } from '../canvas/markers'
import { GrowingRows } from '../content/GrowingRows'
import { JobHeader } from './JobHeader'

export interface JobResult {
  id: string
  name: string
  /** Fills its upright frame. */
  picture: ReactNode
  onOpen(): void
  /** Shows its file in the folder. */
  onReveal(): void
}

interface JobFinishedProps {
  title: string
  results: JobResult[]
  /** What was made before them, below them. */
  earlier?: { title: string; results: JobResult[] }
  /** Say in the user's language what can be done with a result. */
  labels: { open: string; reveal: string }
  /** The user has waited for them, and sees them for the first time. */
  areNew?: boolean
  /** Stands beside the fan: where the user goes on with all of them. */
  next: ReactNode
}

const IN_FAN = 4

/** What a job has made: the fan shows the first ones, and below it are all. */
export function JobFinished(props: JobFinishedProps) {
  const { title, results, earlier, labels, areNew, next } = props
  const stage = useRef<HTMLDivElement>(null)
  useEffect(() => (areNew && stage.current ? celebrateInView(stage.current) : undefined), [areNew])
  const pictures = results.slice(0, IN_FAN).map(({ picture }) => picture)
  return (
    <>
      <JobHeader
        ref={stage}
        title={title}
        unfolding={areNew}
        // A single one would make no fan, so that has its own.
        pictures={pictures.length > 1 ? pictures : undefined}
        className="h-36"
      >
        {next}
      </JobHeader>
      <ul className={`-mx-1 grid min-h-0 grow grid-cols-4 content-start gap-2 p-1 ${CANVAS_LIST}`}>
        {results.map((result) => (
          <Result key={result.id} {...result} labels={labels} />
        ))}
        {earlier && earlier.results.length > 0 && (
          <>
            <li className="col-span-full pt-2 font-medium text-muted-foreground text-sm">
              {earlier.title}
            </li>
            <GrowingRows rows={earlier.results} end="li">
              {(result) => <Result key={result.id} {...result} labels={labels} />}
            </GrowingRows>
          </>
        )}
      </ul>
    </>
  )
}

const Result = ({
  name,
  picture,
  labels,
  onOpen,
  onReveal,
}: JobResult & Pick<JobFinishedProps, 'labels'>) => (
  <li className="group relative">
    <button
      type="button"
      title={name}
      aria-label={`${labels.open}: ${name}`}
      onClick={onOpen}
      className="focus-ring relative block aspect-9/16 w-full overflow-hidden rounded-lg border bg-muted"
    >
      {picture}
      <Play
        aria-hidden
        className="absolute inset-0 m-auto size-7 fill-white text-white opacity-0 drop-shadow transition-opacity group-focus-within:opacity-100 group-hover:opacity-100"
      />
    </button>
    <button
      type="button"
      title={labels.reveal}
      aria-label={`${labels.reveal}: ${name}`}
      onClick={onReveal}
      className="focus-ring absolute right-1.5 bottom-1.5 grid size-7 place-items-center rounded-md bg-black/60 text-white opacity-0 transition-opacity hover:bg-black/80 group-focus-within:opacity-100 group-hover:opacity-100"
    >
      <FolderOpen aria-hidden className="size-4" />
    </button>
  </li>
)

/** Does so once most of the results can be seen: a canvas that was just opened is still to move there. */
function celebrateInView(stage: HTMLElement) {
  const observer = new IntersectionObserver(
    ([entry]) => {
      if (!entry?.isIntersecting) return
      observer.disconnect()
      celebrate(entry.boundingClientRect)
    },
    { threshold: 0.8 },
  )
  observer.observe(stage)
  return () => observer.disconnect()
}

/** The application's frames fly up from where the results are. */
function celebrate(place: DOMRectReadOnly) {
  fireConfetti({
    particleCount: 100,
    spread: 70,
    origin: {
      x: (place.left + place.width / 2) / innerWidth,
      y: place.bottom / innerHeight,
    },
    colors: ['#d3159f', '#d3159f', '#72b52c'],
  })
}

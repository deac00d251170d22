import { Play } from 'lucide-react'
import type { ReactNode } from 'react'
import { Fan } from '../brand/Fan'
import { CANVAS_LIST } from '../canvas/markers'

export interface JobResult {
  id: string
  name: string
  /** Fills its upright frame. */
  picture: ReactNode
  onOpen(): void
}

interface JobFinishedProps {
  title: string
  results: JobResult[]
  /** Says in the user's language what a press on a result does. */
  openLabel: string
  /** What can be done with all of them. */
  children: ReactNode
}

const IN_FAN = 4

/** What a job has made: the fan shows the first ones, and below it are all. */
export function JobFinished({ title, results, openLabel, children }: JobFinishedProps) {
  return (
    <>
      <div className="fan-stage h-44 shrink-0">
        <Fan pictures={results.slice(0, IN_FAN).map(({ picture }) => picture)} />
        <div className="fan-words">
          <div className="grid justify-items-start gap-3 py-2 pl-4">
            <h3 className="display-title text-2xl">{title}</h3>
            {children}
          </div>
        </div>
      </div>
      <ul className={`-mx-1 grid min-h-0 grow grid-cols-4 content-start gap-2 p-1 ${CANVAS_LIST}`}>
        {results.map((result) => (
          <li key={result.id}>
            <button
              type="button"
              title={result.name}
              aria-label={`${openLabel}: ${result.name}`}
              onClick={result.onOpen}
              className="focus-ring group relative block aspect-9/16 w-full overflow-hidden rounded-lg border bg-muted"
            >
              {result.picture}
              <Play
                aria-hidden
                className="absolute inset-0 m-auto size-7 fill-white text-white opacity-0 drop-shadow transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100"
              />
            </button>
          </li>
        ))}
      </ul>
    </>
  )
}

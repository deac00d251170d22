import { createAtom, useAtom } from '@xstate/store-react'
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { Fan } from '../../kit/brand/Fan'
import { cn } from '../../kit/cn'
import { focusScreen } from '../../kit/focusScreen'

/** One fan stands behind all start-up screens, and stays while they change. Some of them fill its frames. */
const filledFrames = createAtom<number | undefined>(undefined)

export const StartFan = ({ leaving }: { leaving: boolean }) => (
  <div
    className={cn(
      // The splash shows the same picture; through its own, this one would be seen twice.
      'absolute inset-0 transition-opacity duration-150 starting:opacity-0 [#splash~#root_&]:invisible',
      leaving && 'opacity-0',
    )}
  >
    <Fan filled={useAtom(filledFrames)} />
  </div>
)

interface StartScreenProps {
  /** How many frames of the fan have their picture, where that says how far things are. */
  filled?: number
  children: ReactNode
}

/** A screen before the signed-in ones: the words beside the fan. */
export function StartScreen({ filled, children }: StartScreenProps) {
  useLayoutEffect(() => filledFrames.set(filled), [filled])
  return (
    <main className="fan-words">
      <div className="start-column">{children}</div>
    </main>
  )
}

export const StartTitle = ({ children }: { children: ReactNode }) => (
  <h1 className="display-title text-[clamp(36px,min(6cqh,4.5cqw),60px)]">{children}</h1>
)

export const StartHint = ({ children }: { children: ReactNode }) => (
  <p className="mt-3 text-balance text-base text-muted-foreground">{children}</p>
)

/** When a press has replaced the part of the screen with the button, the keyboard goes on at the title. */
export function useNextPart(part: unknown): void {
  const shown = useRef(part)
  useEffect(() => {
    if (shown.current === part) return
    shown.current = part
    focusScreen()
  }, [part])
}

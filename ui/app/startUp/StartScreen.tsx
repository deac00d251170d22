import { createAtom, useAtom } from '@xstate/store-react'
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { Fan, type FanPose } from '../../kit/brand/Fan'
import { cn } from '../../kit/cn'
import { focusScreen } from '../../kit/focusScreen'

/** One fan stands behind all start-up screens, and each of them opens it as far as it needs. */
const fanPose = createAtom<FanPose>({})

export const StartFan = ({ leaving }: { leaving: boolean }) => (
  <div
    className={cn(
      'absolute inset-0 transition-opacity duration-150 starting:opacity-0',
      leaving && 'opacity-0',
    )}
  >
    <Fan {...useAtom(fanPose)} leaving={leaving} />
  </div>
)

interface StartScreenProps {
  fan: FanPose
  className?: string
  children: ReactNode
}

/** A screen before the signed-in ones: the words beside the fan. */
export function StartScreen({ fan, className, children }: StartScreenProps) {
  const { open, filled, breathing } = fan
  useLayoutEffect(() => fanPose.set({ open, filled, breathing }), [open, filled, breathing])
  return (
    <main className="fan-words">
      <div className={cn('start-column', className)}>{children}</div>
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

import { CatchBoundary, useLocation } from '@tanstack/react-router'
import type { ReactNode } from 'react'
import { logDrawingFailure } from '../startUp/ErrorBoundary'

/** A part of the frame that can't be drawn is missing until the user goes elsewhere; the rest stays. */
export function FramePart({ children }: { children: ReactNode }) {
  const path = useLocation({ select: ({ pathname }) => pathname })
  return (
    <CatchBoundary getResetKey={() => path} errorComponent={Gap} onCatch={logDrawingFailure}>
      {children}
    </CatchBoundary>
  )
}

const Gap = () => null

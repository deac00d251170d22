/*
 * Wraps an inspector section and waits for `toolFocus` to name its tool. It then clears the
 * request, scrolls the section into sight, focuses its first control and shows a ring that fades
 * out.
 */
import { useAtom } from '@xstate/store-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { focusFirstControl } from '../../../kit/focusFirstControl'
import { prefersLessMotion } from '../../../kit/prefersLessMotion'
import { toolFocus } from '../work/editorView'
import type { InspectorTool } from './inspectorTools'

interface ToolFocusFrameProps {
  tool: InspectorTool
  children: ReactNode
}

/** Leads to its section when the user has asked for it, and marks it for a moment. */
export function ToolFocusFrame({ tool, children }: ToolFocusFrameProps) {
  const frame = useRef<HTMLDivElement>(null)
  const isWanted = useAtom(toolFocus) === tool
  // Serves as the ring's key: a new number mounts a new element, so the fade starts over when the
  // same tool is asked for again.
  const [calls, setCalls] = useState(0)
  useEffect(() => {
    if (!isWanted) return
    // Cleared at once, so that a later request for the same tool is a change again. The effect
    // then runs once more and returns early.
    toolFocus.set(null)
    setCalls((count) => count + 1)
    // A section taller than its parent is aligned by its top, as centring would cut off its start:
    // 900 px in a parent of 600 starts at the top, 300 px is centred.
    const { offsetHeight = 0, parentElement } = frame.current ?? {}
    frame.current?.scrollIntoView({
      block: offsetHeight > (parentElement?.clientHeight ?? 0) ? 'start' : 'center',
      behavior: prefersLessMotion() ? 'auto' : 'smooth',
    })
    focusFirstControl(frame.current)
  }, [isWanted])
  return (
    <div ref={frame} className="relative">
      {children}
      {calls > 0 && (
        <div
          key={calls}
          aria-hidden
          className="pointer-events-none absolute inset-0 rounded-md opacity-0 ring-2 ring-primary ring-inset transition-opacity delay-1400 duration-300 starting:opacity-100"
        />
      )}
    </div>
  )
}

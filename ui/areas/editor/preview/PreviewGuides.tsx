/*
 * Draws lines for thirds and margins over the preview, as playerLook asks. They let the pointer
 * through, so that clips below can still be dragged.
 */
import { useAtom } from '@xstate/store-react'
import { playerLook } from '../work/editorView'

/**
 * Whole class names, as Tailwind finds only those written out; each also serves as a React key and
 * must differ.
 */
const THIRDS = [
  'inset-y-0 left-1/3 border-s',
  'inset-y-0 left-2/3 border-s',
  'inset-x-0 top-1/3 border-t',
  'inset-x-0 top-2/3 border-t',
]

/** Help the user place things; they are no part of the video. */
export function PreviewGuides() {
  const { hasGrid, hasMargins } = useAtom(playerLook)
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0 *:absolute">
      {hasGrid && THIRDS.map((line) => <div key={line} className={`border-white/30 ${line}`} />)}
      {hasMargins && (
        <>
          <div className="inset-[5%] border border-white/35 border-dashed" />
          <div className="inset-[10%] border border-white/20 border-dashed" />
        </>
      )}
    </div>
  )
}

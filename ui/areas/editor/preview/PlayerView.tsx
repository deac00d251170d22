/*
 * Shows the video on a canvas, with outline, guides and problem notice laid over it and the
 * transport bar below. An effect starts the preview on the canvas, tells it each new width and
 * stops it in the end. The zoom travels from playerLook through the CSS variable --zoom into the
 * height of the frame; the canvas fills the frame, so a new zoom reaches the observer as a change
 * of size.
 */
import { useAtom } from '@xstate/store-react'
import { type CSSProperties, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../project/work'
import { playerLook } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { PreviewGuides } from './PreviewGuides'
import { PreviewProblem } from './PreviewProblem'
import { SelectedOutline } from './SelectedOutline'
import { startPreview } from './startPreview'
import { TransportBar } from './TransportBar'
import { useCanvasDrag } from './useCanvasDrag'

/** Where the user looks, and not the corner at which a large picture begins. */
function showMiddle(view: Element) {
  // Half of what sticks out is scrolled away: a picture 1200 wide in a view of 800 gives 200. One
  // that fits gives 0.
  view.scrollLeft = (view.scrollWidth - view.clientWidth) / 2
  view.scrollTop = (view.scrollHeight - view.clientHeight) / 2
}

/** The video as it will be, and what plays it. */
export function PlayerView() {
  const { t } = useTranslation()
  const work = useWork(editorWork)
  const { zoom } = useAtom(playerLook)
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const screen = useRef<HTMLDivElement>(null)
  const canvas = useRef<HTMLCanvasElement>(null)
  const drag = useCanvasDrag()

  // Runs again only for another `work`; zooming and resizing keep the running preview.
  useEffect(() => {
    if (!canvas.current) return
    const preview = startPreview(canvas.current, work)
    const observer = new ResizeObserver(([entry]) => {
      // The observer measures in CSS pixels, the preview is given device pixels: 400 at a ratio of
      // 2 becomes 800. The observer also reports once when it starts, which sets the first width.
      if (entry) preview.setWidth(entry.contentRect.width * devicePixelRatio)
      if (screen.current) showMiddle(screen.current)
    })
    observer.observe(canvas.current)
    return () => {
      // Disconnected first, so that a stopped preview is given no more widths.
      observer.disconnect()
      preview.stop()
    }
  }, [work])

  // At zoom 1 the frame is the largest 9:16 picture that fits: in a space of 900 by 1000 the
  // height is the smaller of 1000 and 1600, and zoom 2 makes it 2000. --zoom is set on the outer
  // element so that the inner one can replace it with 1 in full screen; set on the same element,
  // the inline style would win.
  return (
    <div
      className="flex min-h-0 grow flex-col gap-2 px-4 pt-2 pb-1.5"
      style={{ '--zoom': zoom } as CSSProperties}
    >
      <h2 className="sr-only">{t('videoEditor.player.title')}</h2>
      <div
        ref={screen}
        className={`flex min-h-0 grow [container-type:size] [&:fullscreen]:overflow-hidden [&:fullscreen]:[--zoom:1] ${zoom > 1 ? 'overflow-auto' : 'overflow-hidden'}`}
      >
        <div
          data-slot="preview-frame"
          className="relative m-auto aspect-9/16 h-[calc(var(--zoom)*min(100cqh,100cqw*16/9))] shrink-0 touch-none select-none overflow-hidden rounded-lg bg-black"
          {...drag}
        >
          <canvas
            ref={canvas}
            width={540}
            height={960}
            aria-label={t('videoEditor.player.title')}
            className={`absolute inset-0 size-full ${isEmpty ? '' : 'cursor-move'}`}
          />
          <SelectedOutline />
          <PreviewGuides />
          <PreviewProblem />
          {isEmpty && <p className="sr-only">{t('videoEditor.player.empty')}</p>}
        </div>
      </div>
      <TransportBar screenRef={screen} />
    </div>
  )
}

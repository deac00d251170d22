import type { PointerEvent } from 'react'
import { invokeWinMaximize } from '../../client/ipcClient'
import { Logo } from '../../kit/brand/Logo'
import { Link } from '../../kit/Link'
import { WindowControls } from './WindowControls'

/** The window's frame, where the desktop draws none. */
export const TitleBar = () => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard moves windows by the system's keys
  <header
    data-slot="title-bar"
    className="in-data-window-frame:hidden flex h-10 shrink-0 select-none items-center justify-between border-sidebar border-b ps-3 pe-1.5 [-webkit-app-region:drag]"
    onPointerDown={moveWindow}
    onDoubleClick={({ target, currentTarget }) => {
      if (target === currentTarget) invokeWinMaximize()
    }}
  >
    <Link
      to="/"
      className="focus-ring flex items-center gap-2 rounded-sm [-webkit-app-region:no-drag]"
    >
      <img src="/icon.svg" alt="" className="size-6" />
      <Logo className="h-4" />
    </Link>
    <div className="[-webkit-app-region:no-drag]">
      <WindowControls />
    </div>
  </header>
)

/** For the browsers that leave the drag region to installed applications; others keep the event. */
function moveWindow({ target, currentTarget, pointerId, screenX, screenY, button }: PointerEvent) {
  if (target !== currentTarget || button !== 0) return
  const left = screenX - window.screenX
  const top = screenY - window.screenY
  const move = (event: globalThis.PointerEvent) =>
    window.moveTo(event.screenX - left, event.screenY - top)
  const bar = currentTarget as HTMLElement
  bar.setPointerCapture(pointerId)
  bar.addEventListener('pointermove', move)
  bar.addEventListener('lostpointercapture', () => bar.removeEventListener('pointermove', move), {
    once: true,
  })
}

import { useAtom } from '@xstate/store-react'
import { ControlButton, useReactFlow } from '@xyflow/react'
import { LockKeyhole, LockKeyholeOpen, Maximize } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CanvasView } from './canvasView'
import { useShowView } from './useShowView'
import { storeZoomLock, zoomLock } from './zoomLock'

/** Shows all steps, or where there is no room for them in a size that can be read, those that are due. */
export function FitViewButton({ due }: { due: CanvasView }) {
  const { t } = useTranslation()
  const { getNodes } = useReactFlow()
  const showView = useShowView()
  const label = t('workflow.fitView')
  const fit = () => showView([getNodes().map(({ id }) => id), ...due])
  return (
    <ControlButton title={label} aria-label={label} onClick={fit}>
      <Maximize />
    </ControlButton>
  )
}

/** Keeps the current zoom for every workflow that is opened from now on. */
export function ZoomLockButton() {
  const { t } = useTranslation()
  const { getZoom } = useReactFlow()
  const locked = useAtom(zoomLock) !== null
  const label = t(locked ? 'workflow.zoomUnlock' : 'workflow.zoomLock')
  return (
    <ControlButton
      title={label}
      aria-label={label}
      aria-pressed={locked}
      onClick={() => storeZoomLock(locked ? null : getZoom())}
    >
      {locked ? <LockKeyhole /> : <LockKeyholeOpen />}
    </ControlButton>
  )
}

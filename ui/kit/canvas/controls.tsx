import { useAtom } from '@xstate/store-react'
import { ControlButton, useReactFlow } from '@xyflow/react'
import { LockKeyhole, LockKeyholeOpen, Maximize } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { storeZoomLock, zoomLock } from './zoomLock'

// On each side of the pane, which is 0.15 of the nodes' own size in all.
const FIT_OPTIONS = { padding: '6.52%', duration: 400 } as const

export function FitViewButton() {
  const { t } = useTranslation()
  const { getNodes, getNodesBounds, fitBounds } = useReactFlow()
  const label = t('workflow.fitView')
  const fit = () => {
    const nodes = getNodes().filter((node) => (node.measured?.width ?? 0) > 0)
    if (nodes.length > 0) fitBounds(getNodesBounds(nodes), FIT_OPTIONS)
  }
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

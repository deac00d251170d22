/*
 * Shows how far a timeline is zoomed in, between buttons that zoom out and in, and one that fits
 * it. The zoom state and its actions come from the caller; the bar's level is derived anew at each
 * render.
 */
import { Maximize2, ZoomIn, ZoomOut } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { IconAction } from '../kit/controls/IconAction'
import type { TimelineZoom } from './timelineZoom'

export function ZoomControls({ zoom: { zoom, min, max, ...change } }: { zoom: TimelineZoom }) {
  const { t } = useTranslation()
  // Logarithmic, so that equal factors move the bar equally: from 1 to 16, a zoom of 4 gives 0.5.
  // With max equal to min the divisor would be log 1, which is 0.
  const share = max > min ? Math.log(zoom / min) / Math.log(max / min) : 0
  // A zoom below min has a negative logarithm and shows as 0.
  const level = Math.round(100 * Math.max(0, share))
  const texts = {
    zoomOut: t('videoEditor.timeline.zoomOut'),
    zoomIn: t('videoEditor.timeline.zoomIn'),
    fit: t('videoEditor.timeline.fit'),
  }
  return (
    <div className="flex items-center gap-1">
      <IconAction
        size="icon-xs"
        label={texts.zoomOut}
        disabled={zoom <= min}
        onClick={change.zoomOut}
      >
        <ZoomOut />
      </IconAction>
      <div className="h-1 w-20 overflow-hidden rounded-full bg-muted-foreground/20 forced-colors:outline">
        <div className="h-full bg-muted-foreground" style={{ width: `${level}%` }} />
      </div>
      <IconAction
        size="icon-xs"
        label={texts.zoomIn}
        disabled={zoom >= max}
        onClick={change.zoomIn}
      >
        <ZoomIn />
      </IconAction>
      <IconAction size="icon-xs" label={texts.fit} disabled={change.isFit} onClick={change.fit}>
        <Maximize2 />
      </IconAction>
    </div>
  )
}

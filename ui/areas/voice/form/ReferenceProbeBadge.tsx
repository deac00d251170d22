/*
 * Turns the probe of a picked recording into one small mark: a spinner while it runs, the
 * translated reason when it failed, otherwise length and size. The early returns narrow the union,
 * so `info` is read only once probing is over without an error.
 */
import { Check, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Spinner } from '../../../kit/controls/Spinner'
import type { ReferenceProbe } from '../work/recording/referenceClip'
import { formatClipSeconds, formatClipSize } from './formatClip'

/** Whether a recording can be used. */
export function ReferenceProbeBadge({ probe }: { probe: ReferenceProbe }) {
  const { t } = useTranslation()
  if (probe.status === 'probing') return <Spinner className="size-4 text-muted-foreground" />
  if (probe.status === 'error') {
    return (
      <Badge variant="error">
        <TriangleAlert />
        {t(probe.error.messageKey)}
      </Badge>
    )
  }
  const { durationSeconds, sizeBytes } = probe.info
  return (
    <Badge variant="success">
      <Check />
      {formatClipSeconds(durationSeconds)} · {formatClipSize(sizeBytes)}
    </Badge>
  )
}

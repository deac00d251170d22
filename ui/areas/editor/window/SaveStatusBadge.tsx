import { useAtom } from '@xstate/store-react'
import { Check, TriangleAlert } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Spinner } from '../../../kit/controls/Spinner'
import { useWork } from '../../../project/work'
import { editorWork } from '../work/editorWork'
import type { SaveStatus } from '../work/sceneFile'

const ICONS = { saving: Spinner, saved: Check, error: TriangleAlert }

const CALM_MS = 1500

/** "Saved" comes late, or it would come and go with each key of somebody who types slowly. */
function useCalm(status: SaveStatus): SaveStatus {
  const [shown, setShown] = useState(status)
  const isLate = status === 'saved' && shown === 'saving'
  if (!isLate && status !== shown) setShown(status)
  useEffect(() => {
    if (!isLate) return
    const timer = setTimeout(() => setShown('saved'), CALM_MS)
    return () => clearTimeout(timer)
  }, [isLate])
  return shown
}

/** Whether all that the user has done is kept. It is not read aloud: a message tells when something can't be saved. */
export function SaveStatusBadge() {
  const { t } = useTranslation()
  const status = useCalm(useAtom(useWork(editorWork).saveStatus))
  if (status === 'idle') return null
  const Icon = ICONS[status]
  return (
    <span
      className="flex items-center gap-1.5 whitespace-nowrap text-muted-foreground text-xs data-[status=error]:text-destructive-foreground [&>svg]:size-3.5"
      data-status={status}
    >
      <Icon />
      {t(`videoEditor.save.${status}`)}
    </span>
  )
}

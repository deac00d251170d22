import { useAtom } from '@xstate/store-react'
import { Check, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Spinner } from '../../../kit/controls/Spinner'
import { useWork } from '../../../project/work'
import { editorWork } from '../work/editorWork'

const ICONS = { saving: Spinner, saved: Check, error: TriangleAlert }

/** Whether all that the user has done is kept. */
export function SaveStatusBadge() {
  const { t } = useTranslation()
  const status = useAtom(useWork(editorWork).saveStatus)
  if (status === 'idle') return null
  const Icon = ICONS[status]
  return (
    <span
      role="status"
      className="flex items-center gap-1.5 whitespace-nowrap text-muted-foreground text-xs data-[status=error]:text-destructive-foreground [&>svg]:size-3.5"
      data-status={status}
    >
      <Icon />
      {t(`videoEditor.save.${status}`)}
    </span>
  )
}

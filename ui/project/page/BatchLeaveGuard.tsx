/*
 * Holds back navigation out of a project while its batch isn't at rest, until the user chooses in
 * a dialog to leave or to stay. Closing the dialog counts as staying.
 */
import { useBlocker } from '@tanstack/react-router'
import { useTranslation } from 'react-i18next'
import { useActiveProject } from '../activeProject'
import { Button } from '../../kit/controls/Button'
import { Confirmation } from '../../kit/overlays/Confirmation'

/** Leaving a project ends its batch, so the user is asked first. */
export function BatchLeaveGuard({ projectId }: { projectId: string }) {
  const { t } = useTranslation()
  const batchRef = useActiveProject()?.batchRef
  const { status, proceed, reset } = useBlocker({
    // Compared with `false`, so that a missing batch, which gives undefined, blocks nothing. The
    // final slash keeps project `1` apart from `12`.
    shouldBlockFn: ({ next }) =>
      batchRef?.getSnapshot().hasTag('atRest') === false &&
      !next.pathname.startsWith(`/projects/${projectId}/`),
    enableBeforeUnload: false,
    withResolver: true,
  })
  return (
    <Confirmation
      open={status === 'blocked'}
      onOpenChange={() => reset?.()}
      title={t('leaveGuard.title')}
      description={t('leaveGuard.message')}
      cancel={t('leaveGuard.stay')}
      prefersCancel
    >
      <Button variant="outline" onClick={proceed}>
        {t('leaveGuard.leave')}
      </Button>
    </Confirmation>
  )
}

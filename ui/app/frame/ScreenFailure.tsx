import { useQueryClient } from '@tanstack/react-query'
import { type ErrorComponentProps, useRouter } from '@tanstack/react-router'
import { CircleAlert, RotateCcw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { Card } from '../../kit/controls/Card'
import { ProjectsContext } from '../../project/projectsMachine'
import { isAtRest } from '../../project/work'

/** Stands in the frame for a screen that can't be drawn. */
export function ScreenFailure({ reset }: ErrorComponentProps) {
  const { t } = useTranslation()
  const projects = ProjectsContext.useActorRef()
  const queryClient = useQueryClient()
  const router = useRouter()
  function tryAgain() {
    // What the screen failed on may be in its project's work, or in an answer that it has kept.
    if (isAtRest()) projects.send({ type: 'CLOSE_PROJECT' }) // its page opens it again
    queryClient.removeQueries({ type: 'inactive' })
    router.invalidate()
    reset()
  }
  return (
    <div className="flex h-full items-center justify-center">
      <Card role="alert" className="max-w-md items-center gap-4 p-8 text-center">
        <CircleAlert className="size-8 text-destructive" />
        <div className="grid gap-2">
          <h1 className="title-lines font-heading font-semibold text-lg">
            {t('error.screenTitle')}
          </h1>
          <p className="text-balance text-muted-foreground text-sm">{t('error.screenHint')}</p>
        </div>
        <Button onClick={tryAgain}>
          <RotateCcw />
          {t('error.screenRetry')}
        </Button>
      </Card>
    </div>
  )
}

import { CircleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../controls/Button'
import { Alert, AlertAction, AlertDescription } from './Alert'

interface LoadFailureProps {
  /** What could not be loaded. */
  children: string
  /** The query that failed. */
  query: { isFetching: boolean; refetch(): void }
}

/** Stands in place of what could not be loaded, and tries again. */
export function LoadFailure({ children, query }: LoadFailureProps) {
  const { t } = useTranslation()
  return (
    <Alert variant="error">
      <CircleAlert />
      <AlertDescription>{children}</AlertDescription>
      <AlertAction>
        <Button
          size="sm"
          variant="outline"
          loading={query.isFetching}
          onClick={() => query.refetch()}
        >
          {t('referralsScreen.retry')}
        </Button>
      </AlertAction>
    </Alert>
  )
}

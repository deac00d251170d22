import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'

interface KeptQuestionProps {
  /** How many videos have come back that were started otherwise than the form says now. */
  count: number
  open: boolean
  onOpenChange(open: boolean): void
  onAnswer(asInForm: boolean): void
}

/** Asks whether videos that have come back are posted as they were started, or as the form says now. */
export function KeptQuestion({ count, open, onOpenChange, onAnswer }: KeptQuestionProps) {
  const { t } = useTranslation()
  const answer = (asInForm: boolean) => () => {
    onOpenChange(false)
    onAnswer(asInForm)
  }
  return (
    <Confirmation
      open={open}
      onOpenChange={onOpenChange}
      title={t('tiktok.uploader.kept.title')}
      description={t('tiktok.uploader.kept.description', { count })}
      cancel={t('common.cancel')}
    >
      <Button variant="outline" onClick={answer(true)}>
        {t('tiktok.uploader.kept.asInForm')}
      </Button>
      <Button onClick={answer(false)}>{t('tiktok.uploader.kept.keep')}</Button>
    </Confirmation>
  )
}

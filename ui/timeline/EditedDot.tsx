import { useTranslation } from 'react-i18next'

/** Marks what the user has changed. */
export const EditedDot = () => (
  <span
    role="img"
    aria-label={useTranslation().t('editWorkflow.cardEdited')}
    className="size-1.5 shrink-0 rounded-full bg-success"
  />
)

import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../project/work'
import { titleWork } from '../work/titleWork'

/** Says that what is chosen here is no matter of the shown video alone. */
export function SharedDesignNote() {
  const { t } = useTranslation()
  const count = useAtom(useWork(titleWork).state, ({ videos }) => videos.length)
  return (
    count > 1 && (
      <p className="text-muted-foreground text-xs">{t('titleEditor.sharedDesign', { count })}</p>
    )
  )
}

import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { invokeSttKnowsWords } from '../client/ipcClient'

/** Whether this computer can write down what is said; undefined until that is known. */
export const useKnowsWords = () =>
  useQuery({
    queryKey: ['knowsWords', 'vi'],
    queryFn: () => invokeSttKnowsWords('vi'),
    staleTime: 0, // the model may have come
  }).data

/** In place of what needs a model that knows words. */
export function SpeechModelMissing() {
  const { t } = useTranslation()
  return <p className="text-muted-foreground text-xs">{t('speech.modelMissing')}</p>
}

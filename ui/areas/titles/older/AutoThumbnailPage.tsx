/*
 * Switches the title tool between two views, the list of finished videos and the editor. Which one
 * shows is the isCreating atom of titleWork. The plan is made once here and shared through the
 * context, together with openEditor, so that the components of both views work on the same state.
 */
import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { useNews, useWork } from '../../../project/work'
import { titleWork } from '../work/titleWork'
import { TitleWorkflowContext, useTitlePlan } from '../workflow/titleWorkflow'
import { TitleCardResults } from './TitleCardResults'
import { TitleCreateView } from './TitleCreateView'

/** The videos that get titles beside their design, and a list of the finished ones. */
export function AutoThumbnailPage() {
  const { t } = useTranslation()
  const titles = useTitlePlan()
  const { state, actions } = titles
  const { isCreating } = useWork(titleWork)
  useNews(titleWork)
  // Callers know a path while selecting needs an id; a path that isn't among the videos changes
  // nothing.
  function openEditor(path: string) {
    const video = state.videos.find((one) => one.path === path)
    if (video) actions.handleSelectVideo(video.id)
  }
  return (
    <TitleWorkflowContext value={{ ...titles, openEditor }}>
      <HeaderContent
        title={t('tools.autoThumbnail.name')}
        description={t('tools.autoThumbnail.description')}
      >
        {useAtom(isCreating) ? (
          <TitleCreateView onBack={() => isCreating.set(false)} />
        ) : (
          <TitleCardResults onCreate={() => isCreating.set(true)} />
        )}
      </HeaderContent>
    </TitleWorkflowContext>
  )
}

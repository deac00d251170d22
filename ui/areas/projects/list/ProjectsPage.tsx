/*
 * Puts the list of projects under the page's translated title and subtitle; ProjectsPanel does all
 * the rest.
 */
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { ProjectsPanel } from './ProjectsPanel'

export function ProjectsPage() {
  const { t } = useTranslation()
  return (
    <HeaderContent title={t('projects.pageTitle')} description={t('projects.subtitle')}>
      <ProjectsPanel />
    </HeaderContent>
  )
}

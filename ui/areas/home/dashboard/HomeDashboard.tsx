/*
 * Shows three totals above the latest projects, or a call to create the first one. The projects
 * come from the shared projects machine, while videos and voices are summed from a separate query.
 * The two can arrive at different times, so each part has to render sensibly without the other.
 */
import { useQuery } from '@tanstack/react-query'
import { Folder, Mic, Video } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { projectStatsQuery } from '../../../project/projectStats'
import { isListKnown, ProjectsContext } from '../../../project/projectsMachine'
import { FirstProject } from './FirstProject'
import { RecentProjects } from './RecentProjects'
import { StatTile } from './StatTile'

/** What the user has made so far, and the way back into it. */
export function HomeDashboard() {
  const { t } = useTranslation()
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  // An empty list alone doesn't mean that the user has no projects, as it may not have been read.
  // Without this check, somebody with projects could be asked to create a first one.
  const isKnown = ProjectsContext.useSelector(isListKnown)
  // Until the query has data, the empty list makes both sums 0.
  const { data: stats = [] } = useQuery(projectStatsQuery)
  const total = (kind: 'videos' | 'voices') =>
    stats.reduce((sum, project) => sum + project[kind], 0)
  // Each sum is used twice, as the number on the tile and as the `count` by which the label gets
  // its plural form.
  const [videos, voices] = [total('videos'), total('voices')]
  return (
    <HeaderContent title={t('dashboard.title')}>
      <div className="flex flex-col gap-6">
        {projects.length === 0 && isKnown && <FirstProject />}
        <div className="grid gap-4 sm:grid-cols-3">
          <StatTile
            frame="plain"
            icon={Folder}
            value={projects.length}
            label={t('dashboard.statProjects', { count: projects.length })}
          />
          <StatTile
            frame="titled"
            icon={Video}
            value={videos}
            label={t('dashboard.statVideos', { count: videos })}
          />
          <StatTile
            frame="split"
            icon={Mic}
            value={voices}
            label={t('dashboard.statVoices', { count: voices })}
          />
        </div>
        {projects.length > 0 && <RecentProjects projects={projects} />}
      </div>
    </HeaderContent>
  )
}

import { useLocation, useNavigate } from '@tanstack/react-router'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { announce } from '../../kit/overlays/Announcer'
import { type Area, useAreas } from '../../project/area'
import { isLegacyTool } from '../../project/legacyTools'
import { ProjectsContext } from '../../project/projectsMachine'
import { type RunningWork, useProgress, useRunning } from '../../project/work'

/** Says how the work of each tool has ended. It draws nothing. */
export function WorkNews() {
  const projectId = ProjectsContext.useSelector(({ context }) => context.activeProjectId)
  return useAreas().map(
    (area) =>
      area.work && <AreaNews key={area.tools[0]?.id} area={area} projectId={projectId ?? ''} />,
  )
}

interface AreaNewsProps {
  area: Area
  projectId: string
}

function AreaNews({ area, projectId }: AreaNewsProps) {
  const running = useRunning(area.work, projectId)
  return running && <ToolNews tools={area.tools} projectId={projectId} running={running} />
}

interface ToolNewsProps extends Pick<Area, 'tools'> {
  projectId: string
  running: RunningWork
}

/** To whoever is in the tool, through their screen reader. To all others in a message that leads there. */
function ToolNews({ tools, projectId, running }: ToolNewsProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const path = useLocation({ select: ({ pathname }) => pathname })
  const { news } = useProgress(running)
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const tool = tools.find(({ id }) => !isLegacyTool(id))
  const tell = useEffectEvent(() => {
    if (!tool) return
    const id = `work-news-${projectId}-${tool.id}`
    if (!news) return void toast.dismiss(id) // the user has looked
    if (!news.text) return
    if (tools.some(({ id }) => path === `/projects/${projectId}/${id}`)) return announce(news.text)
    const show = news.hasFailed ? toast.error : toast.success
    const name = t(tool.menuNameKey ?? tool.nameKey)
    // It stays for a while, also when the user goes to another project.
    const project = projects.length > 1 && projects.find(({ id }) => id === projectId)?.name
    show(project ? `${name} · ${project}` : name, {
      id,
      description: news.text,
      duration: 10_000, // the sidebar goes on saying so
      closeButton: true, // it may lie over what the user is writing
      action: {
        label: t('workNews.open'),
        onClick: () => void navigate({ to: tool.routeTo, params: { projectId } }),
      },
    })
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each is told once
  useEffect(() => tell(), [news])
  return null
}

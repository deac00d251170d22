import { useQuery } from '@tanstack/react-query'
import { useNavigate } from '@tanstack/react-router'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { invokeTiktokJobsList, invokeTiktokPlanList } from '../../../client/ipcClient'
import { ProjectsContext } from '../../../project/projectsMachine'
import { isDue } from './dealOut'
import { isFinished } from './jobList'
import { setPutOff } from './putOff'
import { knowProfiles } from './tiktokProfiles'
import { mayPost } from './waits'

/** Also after midnight, when the next videos are due. */
const LOOK_EVERY_MS = 60_000

/** The projects for which the user has said "Later" since the start, and how many videos that were. */
const answered = new Map<string, number>()

/** How many videos would go out now, by project. */
async function countDue() {
  await knowProfiles()
  const [plan, jobs] = await Promise.all([invokeTiktokPlanList({}), invokeTiktokJobsList()])
  const queued = Object.entries(jobs).flatMap(([projectId, ofProject]) =>
    ofProject.filter((job) => !isFinished(job)).map((job) => ({ ...job, projectId })),
  )
  const due = plan.filter((entry) => isDue(entry, Date.now()))
  const counts: Record<string, number> = {}
  for (const { projectId, profileId } of [...queued, ...due]) {
    if (mayPost({}, profileId)) counts[projectId] = (counts[projectId] ?? 0) + 1
  }
  return counts
}

/** Videos are posted only while their project is open, so this says which one has some, and leads there. */
export function DueVideos() {
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const openId = ProjectsContext.useSelector(({ context }) => context.activeProjectId)
  const { data: counts = {} } = useQuery({
    queryKey: ['tiktok-due', openId],
    queryFn: countDue,
    gcTime: 0, // the project that was open has posted some since
    refetchInterval: LOOK_EVERY_MS,
  })
  return projects.map(({ id, name }) => {
    const count = id === openId ? 0 : (counts[id] ?? 0)
    const isNews = count > 0 && answered.get(id) !== count
    return isNews && <DueVideosToast key={id} id={id} name={name} count={count} />
  })
}

function DueVideosToast({ id, name, count }: { id: string; name: string; count: number }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  useEffect(() => {
    const toastId = `tiktok-due-${id}`
    toast.info(t('tiktok.due.title', { count }), {
      id: toastId,
      description: t('tiktok.due.description', { name }),
      duration: Infinity,
      action: {
        label: t('tiktok.due.open'),
        onClick() {
          setPutOff(id, false)
          void navigate({ href: `/projects/${id}/tiktok-workflow` })
        },
      },
      cancel: {
        label: t('tiktok.due.later'),
        onClick() {
          answered.set(id, count)
          setPutOff(id, true)
        },
      },
    })
    return () => void toast.dismiss(toastId)
  }, [id, name, count, t, navigate])
  return null
}

/*
 * Draws the user's projects as a table, with a notice above it. The list and its loading state are
 * read from the application's machine, while the numbers of videos and voices come from a query,
 * so a row can appear before its numbers do. The rows share one cached result of that query and
 * pick their own entry from it by project id. Opening a folder takes two calls to the host, and a
 * failure of either ends in a toast.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleAlert, FolderOpen, Info } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { isFailure } from '../../../common/errors'
import type { ProjectMeta } from '../../../common/projects'
import { AppMachineContext } from '../../app/appMachine'
import {
  invokeGetProjectDir,
  invokeGetProjectsStats,
  invokePing,
  invokeShellOpenFolder,
} from '../../app/client/ipcClient'
import { freshQueryOptions } from '../../app/queryClient'
import { Alert, AlertDescription } from '../../kit/content/Alert'
import { HeaderContent } from '../../kit/content/HeaderContent'
import {
  Frame,
  Table,
  TableBody,
  TableCell,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableLoadingRow,
  TableRow,
} from '../../kit/content/Table'
import { IconAction } from '../../kit/controls/IconAction'
import { AppActions } from './AppActions'
import { CreateProject } from './CreateProject'
import { DeleteProject } from './DeleteProject'
import { useHomeTexts } from './homeTexts'

/** The user's projects, until the screens that work in them are there. */
export function HomePage() {
  const { t } = useTranslation()
  const texts = useHomeTexts()
  const projects = AppMachineContext.useSelector(({ context }) => context.projectList)
  // Loading matters just for an empty list: it picks the loading row over the "no projects" row.
  // Projects already in the context stay visible while they are loaded again.
  const isLoading = AppMachineContext.useSelector((state) =>
    state.matches({ ready: 'loadingProjects' }),
  )
  // The answer itself is not read, just whether the call failed. While it is still pending,
  // `isError` is false and the info notice shows.
  const host = useQuery({ queryKey: ['host'], queryFn: invokePing })
  return (
    <>
      <AppActions />
      <HeaderContent title={t('projects.pageTitle')} extra={<CreateProject />}>
        {host.isError ? (
          <Alert variant="error">
            <CircleAlert />
            <AlertDescription>{texts.hostSilent}</AlertDescription>
          </Alert>
        ) : (
          <Alert variant="info" role="note">
            <Info />
            <AlertDescription>{texts.toolsMissing}</AlertDescription>
          </Alert>
        )}
        <Frame>
          <Table>
            <TableHeader>
              <TableRow>
                <TableHead>{t('projects.colName')}</TableHead>
                <TableHead>{t('projects.videos')}</TableHead>
                <TableHead>{t('projects.voices')}</TableHead>
                <TableHead>{t('projects.colUpdated')}</TableHead>
                <TableHead className="text-end">{t('projects.colActions')}</TableHead>
              </TableRow>
            </TableHeader>
            <TableBody>
              {projects.length === 0 &&
                (isLoading ? (
                  <TableLoadingRow colSpan={5} />
                ) : (
                  <TableEmptyRow colSpan={5} title={t('projects.emptyState')} />
                ))}
              {projects.map((project) => (
                <ProjectRow key={project.id} project={project} />
              ))}
            </TableBody>
          </Table>
        </Frame>
      </HeaderContent>
    </>
  )
}

function ProjectRow({ project }: { project: ProjectMeta }) {
  const { t, i18n } = useTranslation()
  const texts = useHomeTexts()
  // The key holds no project id, so the rows use one cache entry: ten rows mounted together wait
  // for one request, not ten. The shared options are spread last and would win over the two above.
  const stats = useQuery({
    queryKey: ['projects', 'stats'],
    queryFn: invokeGetProjectsStats,
    ...freshQueryOptions,
  })
  // Undefined while the stats are loading, after a failed first load, or when they have no entry
  // for this project. The cells then show 0.
  const counts = stats.data?.find(({ id }) => id === project.id)
  const openFolder = async () => {
    try {
      // The inner call runs first, as the second needs the path it returns. If it rejects, no
      // folder is opened and the catch below takes over.
      await invokeShellOpenFolder(await invokeGetProjectDir(project.id))
    } catch (error) {
      // A drive that does not respond gets a message of its own, because the user can check its
      // connection. Other errors share the general one.
      toast.error(isFailure(error, 'SilentFolderError') ? texts.driveSilent : texts.notOpened)
    }
  }
  // A long name is cut off in its cell, so the whole of it is repeated in `title`. The date
  // follows the language of the interface, not that of the system.
  return (
    <TableRow>
      <TableCell className="max-w-80 truncate font-medium leading-5" title={project.name}>
        {project.name}
      </TableCell>
      <TableCell className="tabular-nums">{counts?.videos ?? 0}</TableCell>
      <TableCell className="tabular-nums">{counts?.voices ?? 0}</TableCell>
      <TableCell>{new Date(project.updatedAt).toLocaleDateString(i18n.language)}</TableCell>
      <TableCell>
        <div className="flex justify-end">
          <IconAction label={t('explorer.reveal')} onClick={openFolder}>
            <FolderOpen />
          </IconAction>
          <DeleteProject project={project} />
        </div>
      </TableCell>
    </TableRow>
  )
}

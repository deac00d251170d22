/*
 * Draws one page that shows the version, the data folder and the list of projects, and lets the
 * user create, open and remove projects. What it shows comes from queries on the host, and changes
 * go through mutations. A change that succeeds invalidates the project queries, which brings the
 * list and its counts up to date without any state being passed between the components.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { type FormEvent, useState } from 'react'
import { PRODUCT_NAME } from '../common/product'
import type { ProjectMeta } from '../common/projects'
import {
  invokeCreateProject,
  invokeDeleteProject,
  invokeGetProjectDir,
  invokeGetProjectsStats,
  invokeListProjects,
} from './app/ipcClient'
import { queryClient } from './app/queryClient'
import { type Texts, texts } from './statusTexts'

const LANGUAGE_KEY = 'quorvane:language'
/**
 * Matches by the start of the key, so ['projects', 'stats'] is reloaded along with ['projects'].
 * The promise is returned so that a mutation can wait for the reload.
 */
const reloadProjects = () => queryClient.invalidateQueries({ queryKey: ['projects'] })

/** Shows that the application runs, and manages projects, until the real screens are in. */
export function StatusPage() {
  // Anything other than a stored "en", including nothing stored, gives Vietnamese.
  const [language, setLanguage] = useState(
    localStorage.getItem(LANGUAGE_KEY) === 'en' ? 'en' : 'vi',
  )
  const t = language === 'en' ? texts.en : texts.vi
  const version = useQuery({ queryKey: ['version'], queryFn: () => api.getVersion() })
  const dataFolder = useQuery({
    queryKey: ['data-folder'],
    queryFn: () => api.invoke('get_app_data_dir'),
  })
  const projects = useQuery({ queryKey: ['projects'], queryFn: invokeListProjects })
  const stats = useQuery({ queryKey: ['projects', 'stats'], queryFn: invokeGetProjectsStats })

  const switchLanguage = () => {
    const other = language === 'en' ? 'vi' : 'en'
    localStorage.setItem(LANGUAGE_KEY, other)
    setLanguage(other)
  }

  return (
    <main lang={language}>
      <header>
        <h1>{PRODUCT_NAME}</h1>
        <button type="button" onClick={switchLanguage}>
          {language === 'en' ? 'Tiếng Việt' : 'English'}
        </button>
        <button type="button" onClick={() => api.quit()}>
          {t.quit}
        </button>
      </header>
      {version.isSuccess && (
        <p className="running">
          {t.running} · {version.data}
        </p>
      )}
      <p>{t.toolsMissing}</p>
      {(version.isError || projects.isError) && <Problem text={t.hostSilent} />}

      <section>
        <h2>{t.projects}</h2>
        {projects.data?.length === 0 && <p className="soft">{t.noProjects}</p>}
        <ul>
          {projects.data?.map((project) => {
            // The counts come from a query of their own and may arrive after the list or fail;
            // until then the row shows zeros.
            const counts = stats.data?.find(({ id }) => id === project.id)
            return (
              <ProjectRow key={project.id} t={t} project={project}>
                {t.counts(counts?.videos ?? 0, counts?.voices ?? 0)}
              </ProjectRow>
            )
          })}
        </ul>
        <NewProject t={t} />
      </section>

      <footer className="soft">
        {t.dataFolder}: {dataFolder.data}
      </footer>
    </main>
  )
}

function ProjectRow(props: { t: Texts; project: ProjectMeta; children: string }) {
  const { t, project, children } = props
  // Swaps the meaning of both buttons: the first opens the folder or, while asking, confirms the
  // removal; the second starts the question or cancels it. After a failed removal the question
  // stays, so the same button tries again.
  const [asking, setAsking] = useState(false)
  const open = useMutation({
    mutationFn: async () => api.shell.openFolder(await invokeGetProjectDir(project.id)),
  })
  const remove = useMutation({
    mutationFn: () => invokeDeleteProject(project.id, false),
    onSuccess: reloadProjects,
  })
  return (
    <li>
      <div>
        <strong>{project.name}</strong>
        <span className="soft">{asking ? t.filesStay : children}</span>
      </div>
      <button type="button" onClick={() => (asking ? remove.mutate() : open.mutate())}>
        {asking ? t.remove : t.openFolder}
      </button>
      <button type="button" onClick={() => setAsking(!asking)}>
        {asking ? t.cancel : t.remove}
      </button>
      {open.isError && <Problem text={t.notOpened} />}
      {remove.isError && <Problem text={t.notRemoved} />}
    </li>
  )
}

function NewProject({ t }: { t: Texts }) {
  const [name, setName] = useState('')
  const [pickedFolder, setPickedFolder] = useState<string>()
  const documents = useQuery({ queryKey: ['documents'], queryFn: () => api.getDocumentsPath() })
  // A picked folder wins over the documents folder. While neither is known this is empty, which
  // keeps the create button disabled.
  const folder = pickedFolder ?? documents.data ?? ''
  const create = useMutation({
    mutationFn: () => invokeCreateProject(name.trim(), folder),
    onSuccess: () => {
      setName('')
      // Returning the promise keeps the mutation pending until the list has been reloaded, and
      // with it the button disabled, so a second press can't create another project meanwhile.
      return reloadProjects()
    },
  })
  const pickFolder = async () => {
    const picked = await api.dialog.open({
      title: t.changeFolder,
      directory: true,
      defaultPath: folder,
    })
    // A dialog closed without a choice gives no string, and the folder chosen before stays.
    if (typeof picked === 'string') setPickedFolder(picked)
  }
  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    create.mutate()
  }
  return (
    <form onSubmit={submit}>
      <h3>{t.newProject}</h3>
      <input
        aria-label={t.projectName}
        placeholder={t.projectName}
        value={name}
        onChange={(event) => setName(event.target.value)}
      />
      <button
        type="submit"
        className="primary"
        disabled={!name.trim() || !folder || create.isPending}
      >
        {t.create}
      </button>
      <span className="soft">{folder}</span>
      <button type="button" onClick={pickFolder}>
        {t.changeFolder}
      </button>
      {create.isError && (
        <Problem text={create.error.name === 'InvalidInputError' ? t.nameRefused : t.notCreated} />
      )}
    </form>
  )
}

/**
 * The alert role makes screen readers announce the text when it appears.
 */
const Problem = ({ text }: { text: string }) => (
  <p className="problem" role="alert">
    {text}
  </p>
)

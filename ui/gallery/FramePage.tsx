/*
 * Shows the whole application frame in a series of named scenes that differ in user, teams,
 * projects, notifications, uploads and available update. Each scene is a Frame record. Scenes gets
 * the records with prepare, which writes the parts that live outside React into the fake host, the
 * fake service and the upload queue, and with a render function that passes the rest to
 * FrameSample as props. Because those outside stores are shared and outlive a scene, prepare sets
 * each of them anew instead of assuming a fresh start.
 */
import { type ComponentProps, useContext, useState } from 'react'
import type { Team } from '../../common/account'
import type { ProjectMeta } from '../../common/projects'
import { setDriveAutoBackup } from '../areas/drive/work/autoBackup'
import { clearUploads, enqueueDriveUploads, markFailed } from '../areas/drive/work/uploadQueue'
import { AppUpdateContext } from '../client/appUpdate'
import { answers, hostState, sendHostEvent, serviceState } from './fakeHost'
import { Scenes } from './Sample'
import { routesTo, SampleApp } from './SampleApp'
import { LONG_NAME, projects, user } from './sampleData'

/**
 * The default for scenes that name no teams. One team is owned and active, the other is not; "One
 * team" takes a slice of this list and "Long names" copies it with longer names.
 */
const teams: Team[] = [
  { teamId: 't1', name: 'Shop Lan', role: 'owner', isActive: true },
  { teamId: 't2', name: 'Xưởng may Hoà Bình', role: 'member', isActive: false },
]

/**
 * Props of SampleApp that a scene may override, plus four settings of its own. Of these, unread,
 * teams and uploads are read by prepare, and latestVersion by FrameSample.
 */
interface Frame extends Partial<ComponentProps<typeof SampleApp>> {
  unread?: number
  teams?: Team[]
  uploads?: 'running' | 'failed'
  latestVersion?: string
}

/**
 * Throws while rendering, so the scene that uses it as its screen shows how the frame copes with a
 * failed page.
 */
function BrokenScreen(): never {
  throw new Error('Cannot read properties of undefined')
}

/**
 * The keys are the names of the scenes. Whatever a scene leaves out falls back to the defaults in
 * prepare and FrameSample. A null user counts as given and replaces the sample user, whereas a
 * missing one does not.
 */
const FRAMES: Record<string, Frame> = {
  Everything: { unread: 3, uploads: 'running', latestVersion: '1.8.0' },
  'Backed up': { unread: 3, latestVersion: '1.8.0' },
  'No name, no picture': {
    user: { ...user, name: '', image: null },
    unread: 120,
    uploads: 'failed',
    path: '/projects/p1/video-workflow',
  },
  'One team, no projects': { teams: teams.slice(0, 1), projects: [], path: '/settings' },
  'Long names': {
    user: { ...user, name: LONG_NAME, email: `${'anh.duong.'.repeat(6)}@example.com`, image: null },
    teams: teams.map((team) => ({ ...team, name: `${LONG_NAME} ${team.teamId}` })),
    projects: Array.from({ length: 12 }, (_, index): ProjectMeta => {
      // Each project is one millisecond older than the one before, so x0 is the newest and sorting
      // by date has no ties. The path of this scene points into x0.
      const time = Date.now() - index
      return { id: `x${index}`, name: `${LONG_NAME} ${index}`, createdAt: time, updatedAt: time }
    }),
    unread: 99,
    path: '/projects/x0/scene-workflow',
  },
  'Only the overview': { user: null, screens: ['/'] },
  'A screen that fails': { screens: routesTo(BrokenScreen, '/') },
}

/**
 * Defaults apply per scene: no unread notifications, both teams, no uploads. The parameter is
 * renamed to myTeams because its default is the module's own teams, which a local of the same name
 * would hide.
 */
function prepare({ unread = 0, teams: myTeams = teams, uploads }: Frame) {
  answers.list_project_files = () => ({ inputs: [], outputs: [] }) // so all of them are in the Drive
  for (const { name } of projects) {
    hostState.files.set(`/home/lan/Videos/${name}`, { url: '', size: 0 })
  }
  serviceState.driveAccount = { email: 'lan@example.com', needsReconnect: false }
  setDriveAutoBackup(true)
  serviceState.teams = myTeams
  serviceState.notifications = Array.from({ length: unread }, (_, index) => ({
    id: String(index),
    title: LONG_NAME,
    body: '',
    link: null,
    readAt: null,
    createdAt: new Date().toISOString(),
  }))

  // The queue is emptied before anything is added, so uploads of the scene shown before do not
  // carry over. Order matters below as well: files are queued first, and then marked as failed or
  // given progress.
  clearUploads()
  const paths = ['/videos/Váy hoa 01.mp4', '/videos/Váy hoa 02.mp4', '/videos/Váy hoa 03.mp4']
  if (uploads) enqueueDriveUploads(paths)
  for (const filePath of paths) {
    if (uploads === 'failed') markFailed(filePath, 'drive.problem.offline')
  }
  if (uploads === 'running') {
    // Puts the first file at 7 of 10 million bytes, or 70 percent, and sends nothing for the other
    // two. The event goes through the fake host, the way a real progress report would arrive.
    sendHostEvent('drive:upload-progress', { filePath: paths[0] ?? '', uploaded: 7e6, total: 1e7 })
  }
}

/** The application's frame around plain pages, with different users. */
export const FramePage = () => (
  <Scenes scenes={FRAMES} prepare={prepare}>
    {(frame) => <FrameSample {...frame} />}
  </Scenes>
)

/**
 * Overlays the update context for the frame below it and leaves its other fields as they were. The
 * status is "available" in all scenes; those without a version get null. The scene's props are
 * spread last onto SampleApp, so they win over the sample user and projects.
 */
function FrameSample({ latestVersion, ...frame }: Frame) {
  const [open, setOpen] = useState(false)
  const update = {
    ...useContext(AppUpdateContext),
    status: 'available' as const,
    latestVersion: latestVersion ?? null,
    open,
    // Opening is handled here because open is replaced by local state, which the handler of the
    // outer context would not change.
    handleReopen: () => setOpen(true),
  }
  return (
    <AppUpdateContext value={update}>
      <SampleApp user={user} projects={projects} {...frame} />
    </AppUpdateContext>
  )
}

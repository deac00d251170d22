/*
 * Shows the dashboard in two scenes, without projects and with twelve, whose names repeat the
 * sample ones in turn.
 */
import type { ProjectMeta } from '../../../../common/projects'
import { Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { projects } from '../../../gallery/sampleData'
import { HomeDashboard } from '../dashboard/HomeDashboard'

const many = Array.from({ length: 12 }, (_, index): ProjectMeta => {
  const { name = '' } = projects[index % projects.length] ?? {}
  // Each is 10,000 seconds older than the one before, almost three hours, so the last is about 30
  // hours old.
  const time = Date.now() - index * 1e7
  return { id: `many${index}`, name, createdAt: time, updatedAt: time }
})

const SCENES = { Empty: [], Full: many }

/** The overview, which is the first screen of whoever is signed in. */
export const HomePage = () => (
  <Scenes scenes={SCENES}>
    {(list) => <SampleScreen path="/" screen={HomeDashboard} projects={list} />}
  </Scenes>
)

import type { ReactNode } from 'react'
import type { ProjectMeta } from '../../common/projects'
import { routesTo, SampleApp } from './SampleApp'
import { user, projects as usual } from './sampleData'

interface SampleScreenProps {
  path: string
  screen: () => ReactNode
  projects?: ProjectMeta[]
}

/** The application of a signed-in user, with this screen alone. */
export const SampleScreen = ({ path, screen, projects = usual }: SampleScreenProps) => (
  <SampleApp path={path} screens={routesTo(screen, path)} user={user} projects={projects} />
)

import type { ReactNode } from 'react'
import { routesTo, SampleApp } from './SampleApp'
import { projects, user } from './sampleData'

interface SampleScreenProps {
  path: string
  screen: () => ReactNode
}

/** The application of a signed-in user, with this screen alone. */
export const SampleScreen = ({ path, screen }: SampleScreenProps) => (
  <SampleApp path={path} screens={routesTo(screen, path)} user={user} projects={projects} />
)

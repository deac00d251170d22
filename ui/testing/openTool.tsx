import { areaRoutes } from '../app/routes'
import { SampleApp } from '../gallery/SampleApp'
import { projects } from '../gallery/sampleData'
import { render } from './render'

const [project] = projects

/** The folder of the project in which tools are opened. */
export const PROJECT_DIR = `/home/lan/Videos/${project?.name}`

export const openTool = (tool: string) =>
  render(
    <SampleApp
      path={`/projects/${project?.id}/${tool}`}
      screens={areaRoutes}
      user={null}
      projects={projects}
    />,
  )

/** What a step of a workflow says, for `expect.poll`. */
export const stepText = (id: string) => () =>
  document.querySelector(`.react-flow__node[data-id=${id}]`)?.textContent

/** What the user is asked. */
export const question = () => document.querySelector('[role=alertdialog]')?.textContent

import { expect, test } from 'vitest'
import { createActor, fromPromise, waitFor } from 'xstate'
import type { ProjectMeta } from '../../common/projects'
import { appSnapshot } from '../testing/appSnapshot'
import { appMachine } from './appMachine'

test('projects that change while they load are loaded again', async () => {
  const answers: ((projects: ProjectMeta[]) => void)[] = []
  const listProjects = fromPromise(
    () => new Promise<ProjectMeta[]>((resolve) => answers.push(resolve)),
  )
  const snapshot = appSnapshot({})
  const app = createActor(appMachine.provide({ actors: { listProjects } }), { snapshot }).start()
  for (let times = 0; times < 2; times++) app.send({ type: 'REFRESH_PROJECTS' })
  expect(answers).toHaveLength(2)

  const project = { id: 'p1', name: 'Váy hoa mùa hè', createdAt: 0, updatedAt: 0 }
  answers[0]?.([])
  answers[1]?.([project])
  const { context } = await waitFor(app, (state) => state.matches({ ready: 'projectList' }))
  expect(context.projectList).toEqual([project])
})

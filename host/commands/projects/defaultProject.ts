import { join } from 'node:path'
import { Effect } from 'effect'
import type { ProjectMeta } from '../../../common/projects'
import { enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { exists, remove } from '../../lib/files'
import { tryIo } from '../../lib/tryIo'
import { ProjectRegistry } from '../../services/ProjectRegistry'
import { scaffoldProjectDir } from './projectDirs'
import { writeProjectFile } from './projectRecord'

/** Makes a project of the pools and the workflow that were saved before there were projects. */
export const migrateDefaultProject = Effect.fnUntraced(
  function* (appDataDir: string) {
    const { readRegistry, writeRegistry } = yield* ProjectRegistry
    if ((yield* readRegistry).length > 0) return null
    const storageDir = join(appDataDir, 'storage')
    const names = ['media-pool.json', 'workflow.json']
    const found = yield* tryIo(() =>
      Promise.all(names.map((name) => exists(join(storageDir, name)))),
    )
    if (!found.includes(true)) return null

    const now = Date.now()
    const project: ProjectMeta = { id: 'default', name: 'Default', createdAt: now, updatedAt: now }
    const dir = join(appDataDir, 'projects', project.id)
    yield* tryIo(async () => {
      await scaffoldProjectDir(dir)
      for (const name of names) {
        const text = await readFileGraceful(join(storageDir, name))
        if (text !== null) await enqueueWrite(join(dir, name), text)
      }
      await writeProjectFile(dir, project)
    })
    yield* writeRegistry([project])
    // The old files go last: until the project is registered they are all that can be found.
    for (const name of names) yield* Effect.ignore(tryIo(() => remove(join(storageDir, name))))
    return project
  },
  (migration) => ProjectRegistry.use(({ inTurn }) => inTurn(migration)),
)

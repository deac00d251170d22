import { readdir } from 'node:fs/promises'
import { join, relative } from 'node:path'
import { z } from 'zod'
import { number, text } from '../../../common/checks'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import type { ProjectMeta } from '../../../common/projects'
import { enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { exists } from '../../lib/files'
import { orFallback } from '../../lib/tryIo'
import { inFolder } from '../../lib/whileAnswering'

const projectRecord = z.object({
  id: text.min(1),
  name: text.min(1),
  createdAt: number,
  updatedAt: number,
  dir: text.optional(),
})

/** The record of the project whose folder this is; null for any other folder. */
export async function readProjectFile(dir: string): Promise<ProjectMeta | null> {
  const stored = await readFileGraceful(join(dir, 'project.json')).catch(() => null)
  return projectRecord.safeParse(parseJsonOrNull(stored ?? '')).data ?? null
}

export const writeProjectFile = (projectDir: string, project: ProjectMeta) =>
  enqueueWrite(join(projectDir, 'project.json'), JSON.stringify(project))

/** The user may have put something else where the project was. */
export const isOwnPlace = async ({ id }: ProjectMeta, dir: string) =>
  !(await exists(dir)) || (await readProjectFile(dir))?.id === id

/**
 * The project's folder has a copy of its record. It may stay behind, when the folder is gone or
 * its disk can't be written: the registry counts.
 */
export const copyToFolder = (project: ProjectMeta, dir: string) =>
  inFolder(dir, async () => {
    if (await isOwnPlace(project, dir)) await writeProjectFile(dir, project)
  }).pipe(orFallback('project.json', undefined))

/** Any project whose folder lies somewhere below this one. */
export async function findProjectBelow(folder: string): Promise<ProjectMeta | null> {
  if (!(await exists(folder))) return null
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  for (const { name, parentPath } of entries) {
    const isBelow = name === 'project.json' && relative(folder, parentPath) !== ''
    const project = isBelow ? await readProjectFile(parentPath) : null
    if (project) return project
  }
  return null
}

import { join } from 'node:path'
import { Effect } from 'effect'
import { listOf } from '../../../common/checks'
import { type ImportedFile, importedFile } from '../../../common/editor'
import { keptRecord } from '../../lib/keptRecord'
import { orFallback } from '../../lib/tryIo'

export type EditorImports = ReturnType<typeof editorImports>

const isSameAsset = (one: ImportedFile, other: ImportedFile) =>
  one.assetId === other.assetId && one.projectDir === other.projectDir

/** Clips may have been pasted into other projects with their file, which is copied into each of them. */
export const isSameImport = (one: ImportedFile, other: ImportedFile): boolean =>
  isSameAsset(one, other) && one.path === other.path

/**
 * What the user has imported on this computer, until the project has its copy. A document may come from somebody
 * else, and naming a file there must not bring it into a folder that others read.
 */
export function editorImports(appDataDir: string) {
  const file = keptRecord<ImportedFile[]>(
    join(appDataDir, 'editor-imports.json'),
    listOf(importedFile),
    [],
    { hasPaths: true },
  )
  /** What can't be written only leaves a film where it lies. */
  const change = (changed: (all: ImportedFile[]) => ImportedFile[]) =>
    Effect.promise(() => file.change(changed)).pipe(orFallback('editor:imports', undefined))

  return {
    /** The user may show again where a file is. */
    add: (files: ImportedFile[]) =>
      change((all) => [
        ...all.filter((one) => !files.some((file) => isSameAsset(one, file))),
        ...files,
      ]),

    /** The project may have moved since, but never the id of a file. */
    has: ({ assetId, path }: ImportedFile) =>
      Effect.promise(file.read).pipe(
        Effect.map((all) => all.some((one) => one.assetId === assetId && one.path === path)),
      ),

    forget: (isMeant: (file: ImportedFile) => boolean) =>
      change((all) => (all.some(isMeant) ? all.filter((one) => !isMeant(one)) : all)),
  }
}

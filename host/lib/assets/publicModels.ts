import { basename, join } from 'node:path'
import type { PublicModel, PublicModelState } from '../../../common/publicModels'
import { log } from '../log'
import type { AssetEntry } from './assetManifest'
import { bytesOf, differenceOf } from './assets'
import type { ModelFolders } from './assetsPath'
import { PUBLIC_MODEL_FILES, publicFiles, termsFiles } from './publicModelFiles'

/** By their folders. They are tried again with the next start, for a new version may cope with them. */
const unusable = new Set<string>()

/** Which files aren't in a folder as they were published. */
async function lackIn(folder: string, files: AssetEntry[]) {
  const differences = files.map((file) => differenceOf(join(folder, basename(file.rel)), file))
  const found = await Promise.all(differences)
  return files.filter((_, index) => found[index] !== null)
}

/** Where a model is whole, if anywhere, and what has to come before it can be used. */
export async function lookForPublicModel(
  { assetsDir, resourcesDir }: ModelFolders,
  name: PublicModel,
) {
  const model = PUBLIC_MODEL_FILES[name]
  const files = publicFiles(model)
  const own = join(assetsDir, model.subdir)
  const shipped = join(resourcesDir, 'models', model.published)
  const terms = await lackIn(own, termsFiles(model))
  const lack = await lackIn(own, files)
  if (lack.length === 0) return { folder: own, terms, lack }
  const ships = (await lackIn(shipped, files)).length === 0
  return ships ? { folder: shipped, terms, lack: [] } : { folder: null, terms, lack }
}

export async function publicModelState(
  folders: ModelFolders,
  name: PublicModel,
): Promise<PublicModelState> {
  const { folder, terms, lack } = await lookForPublicModel(folders, name)
  if (folder === null || terms.length > 0) return { status: 'missing', bytes: bytesOf(lack) }
  return { status: unusable.has(folder) ? 'unusable' : 'ready', bytes: 0 }
}

/** The folder of a model that the user has asked for; null without it, and where it doesn't work. */
export async function findPublicModel(folders: ModelFolders, name: PublicModel) {
  const { folder, terms } = await lookForPublicModel(folders, name)
  return folder !== null && terms.length === 0 && !unusable.has(folder) ? folder : null
}

/** For one that is whole, but can't be loaded or answers otherwise than it should. */
export function giveUpPublicModel(folder: string, error: unknown) {
  log.error('[assets] a public model does not work here', folder, error)
  unusable.add(folder)
}

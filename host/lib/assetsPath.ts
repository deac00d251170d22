import { existsSync } from 'node:fs'
import { join } from 'node:path'

/** New assets need a new version; it gets a folder of its own. */
export const ASSET_VERSION = 'v1'

export const FFMPEG_SUBDIR = 'ffmpeg'
export const MODELS_SUBDIR = 'models'
export const STT_SUBDIR = 'stt'
export const STT_EN_SUBDIR = 'stt-en'
export const VAD_SUBDIR = 'vad'
export const VAD_MODEL_FILE = 'silero_vad.onnx'

/** Where downloaded programs and models lie in the per-user data folder. */
export const assetsDir = (userData: string) => join(userData, 'assets', ASSET_VERSION)

export interface ModelFolders {
  /** What ships with the application. */
  resourcesDir: string
  /** What the application has downloaded. */
  assetsDir: string
}

/** The folder that holds all files of a model: the downloaded one, or the one of `models/` that ships. */
export function findModel(
  { resourcesDir, assetsDir }: ModelFolders,
  downloadedSubdir: string,
  shippedSubdir: string,
  fileNames: string[],
) {
  const places = [join(assetsDir, downloadedSubdir), join(resourcesDir, 'models', shippedSubdir)]
  const isWhole = (folder: string) => fileNames.every((name) => existsSync(join(folder, name)))
  return places.find(isWhole) ?? null
}

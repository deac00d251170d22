import { existsSync } from 'node:fs'
import { join } from 'node:path'

/** New assets need a new version; it gets a folder of its own. */
const ASSET_VERSION = 'v1'

export const FFMPEG_SUBDIR = 'ffmpeg'
const MODELS_SUBDIR = 'models'
const STT_SUBDIR = 'stt'
const STT_EN_SUBDIR = 'stt-en'

/** Where downloaded programs and models lie in the per-user data folder. */
export const assetsDir = (userData: string) => join(userData, 'assets', ASSET_VERSION)

export interface ModelFolders {
  /** What ships with the application. */
  resourcesDir: string
  /** What the application has downloaded. */
  assetsDir: string
}

export interface Model {
  /** Its folder among the downloads. */
  subdir: string
  /** Its folder among the published models, and among those that ship. */
  published: string
  files: readonly string[]
}

export const MODELS = {
  autoshot: { subdir: MODELS_SUBDIR, published: 'v1', files: ['autoshot.onnx'] },
  vi: {
    subdir: STT_SUBDIR,
    published: 'stt-vi/v1',
    files: ['encoder.int8.onnx', 'decoder.onnx', 'joiner.int8.onnx', 'tokens.txt'],
  },
  en: {
    subdir: STT_EN_SUBDIR,
    published: 'stt-en/v1',
    files: ['encoder.int8.onnx', 'decoder.int8.onnx', 'joiner.int8.onnx', 'tokens.txt'],
  },
} as const satisfies Record<string, Model>

/** The folder that holds all files of a model: the downloaded one, or the one that ships. */
export function findModel(folders: ModelFolders, { subdir, published, files }: Model) {
  const places = [join(folders.assetsDir, subdir), join(folders.resourcesDir, 'models', published)]
  const isWhole = (folder: string) => files.every((name) => existsSync(join(folder, name)))
  return places.find(isWhole) ?? null
}

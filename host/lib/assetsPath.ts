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

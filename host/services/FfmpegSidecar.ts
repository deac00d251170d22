import { accessSync, constants, existsSync, statSync } from 'node:fs'
import { delimiter, dirname, join, resolve } from 'node:path'
import { Context, Layer } from 'effect'
import { FFMPEG_SUBDIR } from '../lib/assets/assetsPath'

interface ProgramFolders {
  /** What ships with the application. */
  resourcesDir: string
  /** What the application has downloaded. */
  assetsDir: string
}

type ProgramName = 'ffmpeg' | 'ffprobe'

const binaryName = (name: ProgramName) => (process.platform === 'win32' ? `${name}.exe` : name)

function platformDir() {
  if (process.platform === 'darwin') return 'darwin/arm64'
  return process.platform === 'win32' ? 'win32/x64' : 'linux/x64'
}

function isProgram(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return statSync(path).isFile()
  } catch {
    return false
  }
}

/**
 * Looks where the system looks for programs. On Windows that leaves out scripts such as
 * `ffmpeg.cmd`, which only start in a shell.
 */
const findOnSearchPath = (file: string) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .filter((folder) => folder !== '')
    .map((folder) => resolve(folder, file))
    .find(isProgram)

function resolveSidecar({ resourcesDir, assetsDir }: ProgramFolders, name: ProgramName) {
  const file = binaryName(name)
  const places = [
    join(assetsDir, FFMPEG_SUBDIR),
    join(resourcesDir, 'ffmpeg'),
    dirname(process.execPath),
    join(resourcesDir, platformDir()), // while developing
  ]
  return (
    places.map((folder) => join(folder, file)).find((path) => existsSync(path)) ??
    findOnSearchPath(file) ??
    null
  )
}

function makeFfmpegSidecar(folders: ProgramFolders) {
  const found = new Map<ProgramName, string>()

  /** Only what was found is remembered: a download may bring the rest at any time. */
  function find(name: ProgramName) {
    const path = found.get(name) ?? resolveSidecar(folders, name)
    if (path !== null) found.set(name, path)
    return path
  }

  return {
    get ffmpegPath() {
      return find('ffmpeg')
    },
    get ffprobePath() {
      return find('ffprobe')
    },
  }
}

/** Where `ffmpeg` and `ffprobe` are; null while there is none. */
export class FfmpegSidecar extends Context.Service<
  FfmpegSidecar,
  ReturnType<typeof makeFfmpegSidecar>
>()('desktop/FfmpegSidecar') {
  static layer = (folders: ProgramFolders) =>
    Layer.sync(FfmpegSidecar, () => makeFfmpegSidecar(folders))
}

import type { SttLanguage } from '../../../common/speech'
import publishedFiles from '../../../resources/publishedFiles.json'
import { FFMPEG_SUBDIR, MODELS, type Model } from './assetsPath'

/** A file that the application downloads. */
export interface AssetEntry {
  /** Its path inside the asset folder, with "/" on every platform. */
  rel: string
  /** Where a copy of the application that brings it along has it, inside the folder of its resources. */
  shipped: string
  /** Where it is published; the next address is for when the one before doesn't give it. */
  urls: string[]
  /** The digest it must have; a file without one is never installed. */
  sha256?: string
  bytes?: number
  /** A program, to be marked runnable. */
  executable: boolean
}

const published: Record<string, Pick<AssetEntry, 'sha256' | 'bytes'> | undefined> = publishedFiles

let releases = ''

/** Sets the base address that the files are downloaded from. */
export function setReleaseHost(address: string) {
  releases = address.replace(/\/+$/, '')
}

export const releaseAddress = (path: string) => releases + path

const entry = (rel: string, path: string): AssetEntry => ({
  rel,
  shipped: path,
  urls: [releaseAddress(path)],
  ...published[path],
  executable: false,
})

const entries = (subdir: string, folder: string, names: readonly string[]) =>
  names.map((name) => entry(`${subdir}/${name}`, `${folder}/${name}`))

export const modelFiles = ({ subdir, published, files }: Model) =>
  entries(subdir, `/models/${published}`, files)

/** The folder of the release file host that holds this platform's programs. */
function platformKey(platform = process.platform, arch = process.arch) {
  if (platform === 'darwin' && arch === 'arm64') return 'darwin-arm64'
  return platform === 'win32' ? 'win32-x64' : null // Windows runs x64 programs on arm64 too
}

/** What the first start downloads; null on a platform for which nothing is published. */
export function assetManifest(
  platform = process.platform,
  arch = process.arch,
): AssetEntry[] | null {
  const key = platformKey(platform, arch)
  const isLinuxX64 = platform === 'linux' && arch === 'x64'
  if (!key && !isLinuxX64) return null

  const models = [...modelFiles(MODELS.autoshot), ...modelFiles(MODELS.vi)]
  if (!key) return models // Linux brings its own FFmpeg
  // Where no programs are published yet, those of the search path are used as well.
  const sidecarName = (name: string) => (platform === 'win32' ? `${name}.exe` : name)
  const programs = entries(FFMPEG_SUBDIR, `/assets/v1/${key}`, [
    sidecarName('ffmpeg'),
    sidecarName('ffprobe'),
  ])
  const ready = programs.filter(({ sha256 }) => sha256 !== undefined)
  const asPrograms = ready.map((file) => ({ ...file, shipped: file.rel, executable: true }))
  return [...models, ...asPrograms]
}

export function sttModelManifest(language: SttLanguage): AssetEntry[] {
  if (language === 'vi') {
    return (assetManifest() ?? []).filter(({ rel }) => rel.startsWith(`${MODELS.vi.subdir}/`))
  }
  return modelFiles(MODELS.en)
}

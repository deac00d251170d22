import { createHash } from 'node:crypto'
import { existsSync, realpathSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'

const { env, platform } = process

/** Where Chromium-family browsers are found, the user's own choice first. */
function candidates(): string[] {
  const chosen = env.QUORVANE_BROWSER ? [env.QUORVANE_BROWSER] : []
  if (platform === 'darwin') {
    const applications = ['/Applications', join(env.HOME ?? '', 'Applications')]
    const names = ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser']
    return [
      ...chosen,
      ...names.flatMap((name) =>
        applications.map((folder) => join(folder, `${name}.app/Contents/MacOS/${name}`)),
      ),
    ]
  }
  if (platform === 'win32') {
    const roots = [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA]
    const programs = [
      'Google\\Chrome\\Application\\chrome.exe',
      'Microsoft\\Edge\\Application\\msedge.exe',
      'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
      'Chromium\\Application\\chrome.exe',
    ]
    return [
      ...chosen,
      ...programs.flatMap((program) => roots.flatMap((root) => (root ? join(root, program) : []))),
    ]
  }
  const names = [
    'google-chrome-stable',
    'google-chrome',
    'chromium',
    'chromium-browser',
    'microsoft-edge',
    'brave-browser',
  ]
  const folders = (env.PATH ?? '').split(delimiter)
  return [...chosen, ...names.flatMap((name) => folders.map((folder) => join(folder, name)))]
}

/** The program of the browser that draws the window, or nothing where there is none. */
export const findBrowser = () => candidates().find((path) => existsSync(path))

/** A browser of the snap store may write in its own folder only. */
export const isOfSnapStore = (program: string) => realpathSync(program) === '/usr/bin/snap'

export function folderInSnap(appDataDir: string) {
  const id = createHash('sha256').update(appDataDir).digest('hex').slice(0, 16)
  return join(homedir(), 'snap/chromium/common', `quorvane-tools-${id}`)
}

/** Where the browser keeps its profile. */
export const profileFolder = (program: string, appDataDir: string) =>
  isOfSnapStore(program) ? folderInSnap(appDataDir) : join(appDataDir, 'browser')

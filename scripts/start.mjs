// `npm start`: sets up what is missing, builds what has changed, and starts the application.
import { join } from 'node:path'
import { buildWhatChanged } from './build.mjs'
import { checkNodeVersion, installPackages, installPrograms, isOnPath } from './setUp.mjs'

process.setSourceMapsEnabled(true)
checkNodeVersion()
installPackages()
await buildWhatChanged()

const rootDir = join(import.meta.dirname, '..')
/** @type {typeof import('../host/main')} */
const host = await import(join(rootDir, 'dist/host/main.js'))
installPrograms({
  chromium: !host.findBrowser(),
  ffmpeg: process.platform === 'linux' && !(isOnPath('ffmpeg') && isOnPath('ffprobe')),
})

const application = await host.startHost({ rootDir, args: process.argv.slice(2) })
if (!application) console.log('The application runs already; its window has come forward.')
await application?.end
process.exit()

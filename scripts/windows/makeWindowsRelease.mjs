import { createReadStream, createWriteStream, existsSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { constants, createGunzip, createGzip } from 'node:zlib'
import { extract, pack } from 'tar-fs'
import { gatherApp } from './gatherApp.mjs'
import { makeSetup } from './makeSetup.mjs'

const SETUP = 'quorvane-tools-setup.exe'

/**
 * Builds the released sources for Windows. Puts into the folder `to` a setup program, and the archive
 * that updates what it has installed; answers with the name of that.
 * @param {Record<'version' | 'sources' | 'ffmpeg' | 'to', string>} release
 */
export async function makeWindowsRelease({ version, sources, ffmpeg, to }) {
  const envFile = join(import.meta.dirname, '../../.env')
  if (existsSync(envFile)) process.loadEnvFile(envFile)
  const { QUORVANE_RELEASES: releases } = process.env
  if (!releases)
    console.log('Installed copies look for no updates, for QUORVANE_RELEASES is not set.')

  const folder = await mkdtemp(join(tmpdir(), 'quorvane-windows-'))
  try {
    const [source, app] = [join(folder, 'source'), join(folder, 'app')]
    await pipeline(createReadStream(sources), createGunzip(), extract(source))
    await gatherApp({ source, app, ffmpeg, releases })
    const archive = `quorvane-tools-${version}-windows.tar.gz`
    const smallest = createGzip({ level: constants.Z_BEST_COMPRESSION })
    await pipeline(pack(app), smallest, createWriteStream(join(to, archive)))
    console.log('Making the setup program. This takes some minutes…')
    makeSetup({ app, setup: join(to, SETUP), version })
    return archive
  } finally {
    await rm(folder, { recursive: true })
  }
}

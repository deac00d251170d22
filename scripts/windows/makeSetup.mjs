import { spawnSync } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * Makes the setup program `setup` of the folder `app`.
 * @param {Record<'app' | 'setup' | 'version', string>} places
 */
export function makeSetup({ app, setup, version }) {
  const icon = `${app}.ico`
  writeFileSync(icon, iconOf(readFileSync(join(app, 'assets/icon.png'))))
  const start = `${app}.exe`
  const numbers = `${version.replace(/-.*/, '')}.0` // Windows knows no trial versions
  const facts = { ICON: icon, VERSION: version, NUMBERS: numbers }
  make('start.nsi', { ...facts, TARGET: start })
  make('setup.nsi', { ...facts, TARGET: setup, APP: app, START: start })
}

function make(/** @type {string} */ script, /** @type {Record<string, string>} */ facts) {
  const names = Object.entries(facts).map(([name, value]) => `-D${name}=${value}`)
  const args = ['-V2', '-INPUTCHARSET', 'UTF8', ...names, join(import.meta.dirname, script)]
  const { status } = spawnSync('makensis', args, { stdio: 'inherit' })
  if (status !== 0) throw new Error(`NSIS could not make ${facts.TARGET}.`)
}

/** An icon of Windows with this picture of 256 × 256 pixels, which it draws smaller where needed. */
function iconOf(/** @type {Buffer} */ png) {
  const header = Buffer.alloc(22)
  header.writeUInt16LE(1, 2) // an icon
  header.writeUInt16LE(1, 4) // with one picture
  header.writeUInt16LE(1, 10)
  header.writeUInt16LE(32, 12) // bits a pixel
  header.writeUInt32LE(png.length, 14)
  header.writeUInt32LE(header.length, 18)
  return Buffer.concat([header, png])
}

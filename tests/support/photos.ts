import { copyFile, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { crc32 } from 'node:zlib'
import { ffmpeg } from './clips'

/** As an iPhone stores it that was held upright: lying, in tiles, and with a profile of its richer colours. */
export const PHONE_PHOTO = join(import.meta.dirname, 'phone.heic')

/** What that photo and all others here show upright, each in a quarter. */
export const COLOURS = { red: 0xc83c3c, green: 0x3cb43c, blue: 0x3c50c8, white: 0xe6e6e6 }

const QUARTERS = Object.values(COLOURS).map((colour, index) => {
  const [x, y] = [50 * (index % 2), 60 * Math.floor(index / 2)]
  return { x, y, colour: colour.toString(16) }
})

const drawing = (size: string) => {
  const parts = QUARTERS.map(
    ({ x, y, colour }) => `<rect x="${x}" y="${y}" width="50" height="60" fill="#${colour}"/>`,
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 120"${size}>${parts.join('')}</svg>`
}

/** How a photo was held that has to be turned to the right: an entry as TIFF has it, and EXIF too. */
const HELD_UPRIGHT = Buffer.from('120103000100000006000000', 'hex')
/** The entry that follows it in a TIFF: there are three samples a pixel. */
const SAMPLES = Buffer.from('150103000100000003000000', 'hex')

async function turnTiff(path: string) {
  const tiff = await readFile(path)
  const list = tiff.readUInt32LE(4)
  tiff.writeUInt16LE(tiff.readUInt16LE(list) + 1, list)
  const next = tiff.indexOf(SAMPLES, list)
  await writeFile(path, [tiff.subarray(0, next), HELD_UPRIGHT, tiff.subarray(next)])
}

async function turnPng(path: string) {
  const png = await readFile(path)
  const exif = Buffer.from(`49492a00080000000100${HELD_UPRIGHT.toString('hex')}00000000`, 'hex')
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)]
  const chunk = Buffer.concat([Buffer.from('eXIf'), exif])
  length.writeUInt32BE(exif.length)
  check.writeUInt32BE(crc32(chunk))
  const afterHeader = 33
  await writeFile(path, [
    png.subarray(0, afterHeader),
    length,
    chunk,
    check,
    png.subarray(afterHeader),
  ])
}

const boxes = QUARTERS.map(({ x, y, colour }) => `drawbox=${x}:${y}:50:60:0x${colour}:fill`)
const upright = ['-f', 'lavfi', '-i', `color=s=100x120:r=1:d=2,format=rgb24,${boxes}`]
const lying = [...upright, '-vf', 'transpose=cclock', '-frames:v', '1']

type Photos = Record<string, (file: string) => Promise<unknown>>

const FOR_NO_BROWSER: Photos = {
  'phone.heic': (file) => copyFile(PHONE_PHOTO, file),
  'sent.jpg': (file) => copyFile(PHONE_PHOTO, file),
  'scan.tif': async (file) => {
    await ffmpeg(...lying, file)
    await turnTiff(file)
  },
}

const FOR_BROWSERS: Photos = {
  'logo.svg': (file) => writeFile(file, drawing(' width="10" height="12"')),
  'sizeless.svg': (file) => writeFile(file, drawing('')),
  'plain.jpg': (file) => ffmpeg(...upright, '-frames:v', '1', '-q:v', '1', file),
  'moving.webp': (file) =>
    ffmpeg(...upright, '-vf', "negate=enable='gt(n,0)'", '-c:v', 'libwebp_anim', file),
  'new.avif': (file) => ffmpeg(...upright, '-frames:v', '1', '-crf', '5', file),
  'held.png': async (file) => {
    await ffmpeg(...lying, file)
    await turnPng(file)
  },
}

async function make(photos: Photos, folder: string): Promise<string[]> {
  const path = (name: string) => join(folder, name)
  await Promise.all(Object.entries(photos).map(([name, makeOne]) => makeOne(path(name))))
  return Object.keys(photos).map(path)
}

/** Makes a photo of each kind that browsers don't show, and answers their paths. */
export const makeUnshownPhotos = (folder: string) => make(FOR_NO_BROWSER, folder)

/** The same for all that browsers and FFmpeg read differently. */
export const makePhotos = (folder: string) => make({ ...FOR_NO_BROWSER, ...FOR_BROWSERS }, folder)

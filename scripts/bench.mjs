// `npm run bench`: what the application adds to FFmpeg's own work. It takes turns with commands that
// are started by hand, so that the ratios mean the same on any machine.
import { spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { subscribe } from 'node:diagnostics_channel'
import { once } from 'node:events'
import { linkSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { makeClips, makeFilm, makeLongClips, makeVoices } from './sampleClips.mjs'
import { setUp } from './setUp.mjs'

/**
 * @typedef {import('node:child_process').ChildProcess} ChildProcess
 * @typedef {import('../common/channels').ChannelName} ChannelName
 * @typedef {import('../common/editor').ExportClip} ExportClip
 * @typedef {import('../common/videos').ClipItem} ClipItem
 * @typedef {import('../common/videos').ComboResult} ComboResult
 * @typedef {import('../common/videos').ComboSpec} ComboSpec
 * @typedef {import('../common/media').TaskResult} TaskResult
 */

const TURNS = 2
const VIDEOS = 40

await setUp()
const folder = mkdtempSync(join(tmpdir(), 'quorvane-bench-'))
process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
process.on('SIGINT', () => process.exit(1))
const started = recordCommands()
const { invoke, quit } = await startApplication()
const { recommended_concurrency: concurrency } = await invoke('detect_hardware')
const { dir: projectDir = '' } = await invoke('create_project', { name: 'a', parentPath: folder })
/** @type {Record<string, object>} */
const table = {}
try {
  await measure()
  console.table(table)
} catch (error) {
  console.error(error)
  process.exitCode = 1
}
await quit()
process.exit()

async function measure() {
  console.log('Making sample clips…')
  const samples = await makeClips(folder, runAll)
  const voices = await normalize('audio', await makeVoices(folder, runAll))

  console.log('Measuring. This takes some minutes…')
  await compare(`Normalise ${samples.length} clips`, async () => {
    touch(samples) // else the application remembers them, and encodes nothing twice
    await normalize('video', samples)
  })
  /** @type {ClipItem[]} */
  let clips = []
  const again = await secsOf(async () => {
    clips = await normalize('video', samples)
  })
  console.log(`Normalising them once more took ${ms(again)}.`)
  await compareRendering('without sound', clips, [], false)
  await compareRendering('with their own sound', clips, [], true)
  await compareRendering('with voice-over', clips, voices, false)
  await compareBatch(await makeLongClips(folder, samples, runAll))
  await measureEstimate()

  const film = await makeFilm(folder, runAll)
  await compareDetection(film)
  await compareExport(film)
  await compareTitles(film)
}

function normalizedPath(/** @type {string} */ media_type, /** @type {string} */ path) {
  return join(projectDir, 'normalized', media_type, basename(path))
}

/**
 * @param {'video' | 'audio'} media_type
 * @param {string[]} paths
 * @param {ComboResult['played_secs']} [played] by the paths of the results
 */
async function normalize(media_type, paths, played = {}) {
  const items = paths.map((input_path) => {
    const output_path = normalizedPath(media_type, input_path)
    const needed_secs = played[output_path] ?? undefined
    return { id: basename(input_path), input_path, output_path, media_type, needed_secs }
  })
  const results = await invoke('normalize_batch', { batchId: 'bench', input: { items } })
  mustSucceed(results)
  return results.map(({ task_id: id, output_path, duration_secs }) => {
    return {
      id,
      originalPath: id,
      fileName: id,
      duration: duration_secs ?? 0,
      normalizedPath: output_path,
    }
  })
}

/**
 * @param {string} sound
 * @param {ClipItem[]} video
 * @param {ClipItem[]} voices
 * @param {boolean} keepAudio
 */
async function compareRendering(sound, video, voices, keepAudio) {
  const clips = {
    vOpen: video,
    vBody: video,
    vEnd: video,
    aOpen: voices,
    aBody: voices,
    aEnd: voices,
  }
  const { specs } = await invoke('generate_combo_specs', {
    projectDir,
    clips,
    count: VIDEOS,
    tolerance: 2,
  })
  const voiceAudio = voices.length > 0
  const batch = {
    batchId: 'bench',
    specs,
    projectDir,
    outputDir: join(projectDir, 'videos'),
    voiceAudio,
    keepAudio,
  }
  const byHand = specs.map((spec) => joinCommand(spec, keepAudio))
  const render = async () => mustSucceed(await invoke('generate_batch', batch))
  await compare(`Render ${specs.length} videos ${sound}`, render, () => byHand)
}

/** Joins the clips of a video, and encodes what is heard. */
function joinCommand(/** @type {ComboSpec} */ spec, /** @type {boolean} */ keepAudio) {
  const list = (/** @type {string[]} */ paths, /** @type {(number | null)[]} */ ends = []) => {
    const lines = paths.map((path, index) => {
      const end = ends[index]
      return `file '${path}'${end ? `\noutpoint ${end}` : ''}`
    })
    const file = join(folder, `${randomUUID()}.txt`)
    writeFileSync(file, lines.join('\n'))
    return ['-f', 'concat', '-safe', '0', '-i', file]
  }
  const { video_segments, video_outpoints, audio_segments } = spec
  const hasVoice = audio_segments.length > 0
  const heard = hasVoice || keepAudio ? ['-map', hasVoice ? '1:a' : '0:a'] : []
  return [
    ...['ffmpeg', ...list(video_segments, video_outpoints)],
    ...(hasVoice ? list(audio_segments) : []),
    ...['-map', '0:v', '-c:v', 'copy', ...heard, '-c:a', 'aac', '-b:a', '192k'],
    ...(hasVoice ? ['-shortest'] : []),
    ...['-movflags', '+faststart', join(folder, spec.output_name)],
  ]
}

/** Ten videos from new clips, against encoding no more than the seconds that are seen. */
async function compareBatch(/** @type {string[]} */ paths) {
  const pool = (/** @type {number} */ first) =>
    paths.slice(first, first + 20).map((path) => {
      const [id, normalized] = [basename(path), normalizedPath('video', path)]
      return { id, originalPath: path, fileName: id, duration: 60, normalizedPath: normalized }
    })
  const clips = {
    vOpen: pool(0),
    vBody: pool(20),
    vEnd: pool(40),
    aOpen: [],
    aBody: [],
    aEnd: [],
  }
  /** @type {ComboResult['played_secs']} */
  let played = {}
  const makeVideos = async () => {
    touch(paths)
    const request = { projectDir, clips, count: 10, tolerance: 2 }
    const plan = await invoke('generate_combo_specs', request)
    played = plan.played_secs
    const used = paths.filter((path) => normalizedPath('video', path) in played)
    await normalize('video', used, played)
    const outputDir = join(projectDir, 'videos')
    const batch = { batchId: 'bench', specs: plan.specs, projectDir, outputDir, voiceAudio: false }
    mustSucceed(await invoke('generate_batch', batch))
  }
  await compare('Make 10 videos from clips of a minute', makeVideos, (started) =>
    encodesOf(started).flatMap((command) => {
      const source = command[command.indexOf('-i') + 1] ?? ''
      const seen = played[normalizedPath('video', source)]
      return seen ? [command.with(command.indexOf('-t') + 1, String(seen))] : [] // no joining
    }),
  )
}

/** @typedef {{ path: string, secs: number }} Film */

/** Against decoding the film to the same small pictures, and nothing else. */
function compareDetection(/** @type {Film} */ { path }) {
  const detect = () => {
    const input_path = join(folder, `${randomUUID()}.mp4`)
    linkSync(path, input_path) // else the application remembers the cuts
    return invoke('scene_detect', { taskId: 'bench', input: { input_path, threshold: 0.5 } })
  }
  const small = ['-vf', 'scale=48:27', '-pix_fmt', 'rgb24', '-f', 'rawvideo']
  return compare('Find the cuts of a film', detect, ['ffmpeg', '-i', path, ...small, '-'])
}

/** The halves of the film the other way round, and a small picture of it over both. */
function compareExport(/** @type {Film} */ { path, secs }) {
  const half = secs / 2
  const clip = (/** @type {Partial<ExportClip>} */ place, size = 1) => ({
    kind: /** @type {const} */ ('video'),
    input_path: path,
    in_sec: 0,
    start_sec: 0,
    duration_sec: half,
    speed: 1,
    fade_in_sec: 0,
    fade_out_sec: 0,
    audio: { volume: 0.5 },
    ...place,
    visual: {
      draw_w: 1080 * size,
      draw_h: 1920 * size,
      center_x: 540,
      center_y: 960,
      rotation_deg: 0,
      opacity: 1,
      z_order: 1 - size,
    },
  })
  const clips = [
    clip({ in_sec: half }),
    clip({ start_sec: half }),
    clip({ start_sec: half / 2 }, 0.5),
  ]
  const output_path = join(folder, 'timeline.mp4')
  const input = { clips, output_path }
  const exportFilm = async () =>
    mustSucceed([await invoke('editor_export', { taskId: 'bench', input })])

  const length = ['-t', String(half), '-i', path]
  return compare('Export a timeline', exportFilm, [
    ...['ffmpeg', '-ss', String(half), ...length, ...length, ...length, '-filter_complex'],
    [
      '[0:v][1:v]concat[film]',
      `[2:v]scale=540:960,setpts=PTS+${half / 2}/TB[small]`,
      '[film][small]overlay=270:480:eof_action=pass[picture]',
      '[0:a][1:a]concat=v=0:a=1[films]',
      `[2:a]adelay=${half * 500}:all=1[smalls]`,
      '[films][smalls]amix,volume=0.5[sound]',
    ].join(';'),
    ...['-map', '[picture]', '-c:v', 'libx264', '-preset', 'veryfast', '-crf', '20'],
    ...['-map', '[sound]', '-c:a', 'aac', '-b:a', '192k', '-movflags', '+faststart', output_path],
  ])
}

/**
 * Against laying one ready picture over the film, which covers as much as the title does. Each video
 * has a text of its own, in a design that is the same for all.
 */
async function compareTitles(/** @type {Film} */ { path, secs }) {
  const picture = join(folder, 'title.png')
  const title = 'testsrc2=s=1080x480,format=rgba,pad=1080:1920:0:1440:black@0'
  await runAll([['ffmpeg', '-f', 'lavfi', '-i', title, '-frames:v', '1', picture]])

  const output_path = join(folder, 'titled.mp4')
  const moves = { duration: secs, effectIn: 'pop', effectOut: 'fade' }
  const layers = [
    { kind: 'box', y: 0.875, width: 1, height: 0.25, background: '#e11d48', ...moves },
    { id: 'title', y: 0.84, strokeWidth: 6, ...moves },
    { text: 'Chỉ hôm nay', y: 0.94, fontSize: 52, ...moves, effectIn: 'slide-up' },
  ]
  let videos = 0
  const render = async () => {
    const texts = JSON.stringify({ title: `Giảm giá ${++videos}0%` })
    const design = new TextEncoder().encode(JSON.stringify({ holdSec: secs, layers, texts }))
    const config_b64 = btoa(String.fromCharCode(...design))
    const input = { template_id: 'freeform', config_b64, input_path: path, output_path }
    mustSucceed([await invoke('render_thumbnail_overlay', { taskId: 'bench', input })])
  }
  return compare('Lay a title over a film', render, [
    ...['ffmpeg', '-i', path, '-i', picture, '-filter_complex', 'overlay'],
    ...['-c:v', 'libx264', '-preset', 'fast', '-crf', '20', '-pix_fmt', 'yuv420p'],
    ...['-c:a', 'aac', '-b:a', '192k', '-movflags', '+faststart', output_path],
  ])
}

function mustSucceed(/** @type {TaskResult[]} */ results) {
  const failed = results.find(({ success }) => !success)
  if (failed) throw new Error(`${failed.task_id}: ${failed.error}`)
}

/**
 * Lets the application work in turns with a command, or with some of those that it starts itself for
 * this work. The quickest turn counts, since whatever else the machine does only adds to it.
 * @param {string} name
 * @param {() => Promise<unknown>} work
 * @param {string[] | ((started: string[][]) => string[][])} [command]
 */
async function compare(name, work, command = encodesOf) {
  const application = []
  const byHand = []
  for (let turn = 0; turn < TURNS; turn++) {
    started.length = 0
    application.push(await secsOf(work))
    const encodes = Array.isArray(command) ? [command] : command(started)
    byHand.push(await secsOf(() => runAll(encodes)))
  }
  const [ours, ffmpegs] = [Math.min(...application), Math.min(...byHand)]
  table[name] = {
    'application (s)': ours.toFixed(2),
    'FFmpeg by hand (s)': ffmpegs.toFixed(2),
    ratio: (ours / ffmpegs).toFixed(3),
  }
}

function encodesOf(/** @type {string[][]} */ started) {
  return started.filter((command) => command.includes('-movflags'))
}

/** Runs as many commands at a time as the application does. */
async function runAll(/** @type {string[][]} */ all) {
  const waiting = all.values()
  const runOneAfterAnother = async () => {
    for (const [program = '', ...args] of waiting) {
      const [code] = await once(spawn(program, ['-y', ...args], { stdio: 'ignore' }), 'close')
      if (code !== 0) throw new Error(`Failed: ${program} ${args.join(' ')}`)
    }
  }
  await Promise.all(Array.from({ length: concurrency }, runOneAfterAnother))
}

/** How long an estimate takes with full pools, and how long the page waits for others meanwhile. */
async function measureEstimate() {
  const pool = (/** @type {string} */ name) =>
    Array.from({ length: 100 }, (_, index) => {
      const fileName = `${name} ${index}.mp4`
      const normalizeStatus = /** @type {const} */ ('pending')
      const clip = { id: fileName, fileName, originalPath: fileName, duration: 3 + index / 30 }
      return { ...clip, previewUrl: '', isSelected: true, normalizeStatus }
    })
  const pools = {
    vOpen: pool('vOpen'),
    vBody: pool('vBody'),
    vEnd: pool('vEnd'),
    aOpen: pool('aOpen'),
    aBody: pool('aBody'),
    aEnd: pool('aEnd'),
  }
  await invoke('save_pools', { storageDir: projectDir, pools })

  const request = { storageDir: projectDir, tolerance: 2 }
  let answered = false
  const estimate = secsOf(() => invoke('estimate_max_videos', request)).finally(() => {
    answered = true
  })
  const pings = []
  while (!answered) pings.push(await secsOf(() => invoke('ping')))
  const others = `other requests were answered within ${ms(Math.max(...pings))}`
  console.log(`An estimate with 100 clips in each pool took ${ms(await estimate)}; ${others}.`)
}

function touch(/** @type {string[]} */ paths) {
  for (const path of paths) utimesSync(path, new Date(), new Date())
}

function ms(/** @type {number} */ secs) {
  return `${Math.round(secs * 1000)} ms`
}

async function secsOf(/** @type {() => Promise<unknown>} */ work) {
  const start = performance.now()
  await work()
  return (performance.now() - start) / 1000
}

/** Notes what this process starts: the application runs in it. */
function recordCommands() {
  const started = /** @type {string[][]} */ ([])
  subscribe('child_process', (message) => {
    const { process: child } = /** @type {{ process: ChildProcess }} */ (message)
    child.once('spawn', () => {
      started.push(child.spawnargs)
    })
  })
  return started
}

/** The whole application without a window, with requests made as its page makes them. */
async function startApplication() {
  console.info = () => {} // the application's log
  const { builtHost, builtService, rootDir } = await import('./run.mjs')
  const { startHost } = await builtHost()
  const port = await freePort()
  const args = ['--headless', `--user-data=${join(folder, 'user data')}`, `--devtools-port=${port}`]
  const application = await startHost({ rootDir, args, service: await builtService() })

  const { default: puppeteer } = await import('puppeteer-core')
  const browser = await puppeteer.connect({ browserURL: `http://127.0.0.1:${port}` })
  const target = await browser.waitForTarget((target) => target.type() === 'page')
  const page = /** @type {import('puppeteer-core').Page} */ (await target.page())
  await page.waitForFunction('globalThis.api')
  return {
    /**
     * @template {ChannelName} Name
     * @param {Name} channel
     * @param {import('../common/channels').ChannelArgs<Name>} args
     * @returns {Promise<import('../common/channels').ChannelResult<Name>>}
     */
    invoke: (channel, ...args) =>
      /** @type {Promise<any>} */ (
        page.evaluate(
          (name, given) => api.invoke(name, .../** @type {any} */ (given)),
          /** @type {ChannelName} */ (channel),
          args,
        )
      ),
    async quit() {
      browser.disconnect()
      await application?.quit()
    },
  }
}

async function freePort() {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = /** @type {import('node:net').AddressInfo} */ (server.address())
  server.close()
  return port
}

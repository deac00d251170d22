import { closeSync, fstatSync, openSync, readSync, writeSync } from 'node:fs'
import type { MessagePort } from 'node:worker_threads'
import {
  ALL_FORMATS,
  CustomSource,
  EncodedAudioPacketSource,
  type EncodedPacket,
  EncodedPacketSink,
  EncodedVideoPacketSource,
  Input,
  type InputAudioTrack,
  type InputVideoTrack,
  Mp4OutputFormat,
  Output,
  StreamTarget,
  type StreamTargetChunk,
} from 'mediabunny'
import { AI_SPEECH, tellsOfAiSpeech } from '../../../common/aiSpeech'
import { DEFAULT_FPS, DEFAULT_SAMPLE_RATE } from '../../../common/media'

/** What plays in a video from its own beginning on. */
export interface Piece {
  path: string
  secs: number
}

export interface JoinJob {
  /** They play for whole pictures. */
  clips: Piece[]
  /** Those of the clips, or others; with none the video is silent. */
  sounds: Piece[]
  output: string
  /** Is told how many seconds of the video are there. */
  progress: MessagePort
}

interface Placed<Track> {
  track: Track
  /** In seconds of the video. */
  start: number
  end: number
}

/**
 * Writes the packets of clips one after the other, as they are. Answers false, and writes nothing, where
 * they don't fit together.
 */
export async function joinPackets({ clips, sounds, output, progress }: JoinJob): Promise<boolean> {
  const files = new Map<string, Input>()
  const fileAt = (path: string) => {
    const known = files.get(path)
    if (known) return known
    const file = new Input({ formats: ALL_FORMATS, source: openClip(path) })
    files.set(path, file)
    return file
  }
  try {
    const pictures = await place(clips, (path) => fileAt(path).getPrimaryVideoTrack())
    const heard = await place(sounds, (path) => fileAt(path).getPrimaryAudioTrack())
    if (!(await fitTogether(pictures)) || !(await fitTogether(heard))) return false
    const file = openSync(output, 'w')
    try {
      const tags = await Promise.all(sounds.map(({ path }) => fileAt(path).getMetadataTags()))
      const hasAiSpeech = tags.some(({ raw }) => tellsOfAiSpeech(raw))
      await write(file, pictures, heard, hasAiSpeech, progress)
    } finally {
      closeSync(file)
    }
    return true
  } finally {
    for (const file of files.values()) file.dispose()
  }
}

/** Here nobody waits for the thread, and it is faster without waiting for others itself. */
function openClip(path: string) {
  const file = openSync(path, 'r')
  return new CustomSource({
    getSize: () => fstatSync(file).size,
    read(start, end) {
      const bytes = new Uint8Array(end - start)
      readSync(file, bytes, 0, bytes.length, start)
      return bytes
    },
    dispose: () => closeSync(file),
    prefetchProfile: 'fileSystem',
  })
}

async function place<Track>(pieces: Piece[], trackIn: (path: string) => Promise<Track | null>) {
  const placed: Placed<Track>[] = []
  let start = 0
  for (const { path, secs } of pieces) {
    const track = await trackIn(path)
    if (!track) throw new Error(`${path} could not be read`)
    placed.push({ track, start, end: start + secs })
    start += secs
  }
  return placed
}

/** The header of the first stands for all, so that one of another format would play as garbage. */
async function fitTogether(placed: Placed<InputVideoTrack | InputAudioTrack>[]) {
  const formats = new Set<string>()
  for (const track of new Set(placed.map(({ track }) => track))) {
    const { description, ...format } = (await track.getDecoderConfig()) ?? {}
    const header = Buffer.from((description ?? []) as Uint8Array).toString('hex')
    formats.add(JSON.stringify([format, header]))
    if (!(await hasCommonRate(track))) return false
  }
  return formats.size <= 1
}

const PACKETS_FOR_RATE = 50

const hasCommonRate = async (track: InputVideoTrack | InputAudioTrack) =>
  track.isVideoTrack()
    ? Math.round((await track.computePacketStats(PACKETS_FOR_RATE)).averagePacketRate) ===
      DEFAULT_FPS
    : (await track.getSampleRate()) === DEFAULT_SAMPLE_RATE

async function write(
  file: number,
  pictures: Placed<InputVideoTrack>[],
  heard: Placed<InputAudioTrack>[],
  hasAiSpeech: boolean,
  progress: MessagePort,
) {
  const target = new WritableStream({ write: (chunk) => writeWhole(file, chunk) })
  const video = new Output({
    format: new Mp4OutputFormat({ fastStart: 'reserve' }), // plays before all of it is loaded
    target: new StreamTarget(target, { chunked: true, chunkSize: 2 ** 20 }),
  })
  const secs = pictures.at(-1)?.end ?? 0
  const pictureTrack = new EncodedVideoPacketSource('avc')
  const soundTrack = new EncodedAudioPacketSource('aac')
  video.addVideoTrack(pictureTrack, { maximumPacketCount: Math.ceil(secs * DEFAULT_FPS) + 1 })
  if (heard.length > 0) {
    video.addAudioTrack(soundTrack, { maximumPacketCount: Math.ceil(secs / SOUND_PACKET) + 2 })
  }
  if (hasAiSpeech) video.setMetadataTags({ raw: { cprt: AI_SPEECH } })
  await video.start()

  const pictureFormat = {
    decoderConfig: (await pictures[0]?.track.getDecoderConfig()) ?? undefined,
  }
  const soundFormat = { decoderConfig: (await heard[0]?.track.getDecoderConfig()) ?? undefined }
  const sounds = soundPackets(heard)
  let sound = await sounds.next()
  const addSoundsUntil = async (time: number) => {
    for (; !sound.done && sound.value.timestamp < time; sound = await sounds.next()) {
      await soundTrack.add(sound.value, soundFormat)
    }
  }
  for await (const picture of picturePackets(pictures)) {
    await addSoundsUntil(picture.timestamp)
    await pictureTrack.add(picture, pictureFormat)
    if (picture.type === 'key') progress.postMessage(picture.timestamp)
  }
  await addSoundsUntil(secs)
  await video.finalize()
}

/** A full disk takes a part of the bytes without a word. */
function writeWhole(file: number, { data, position }: StreamTargetChunk) {
  for (let done = 0; done < data.length; ) {
    done += writeSync(file, data, done, data.length - done, position + done)
  }
}

async function* picturePackets(pictures: Placed<InputVideoTrack>[]) {
  for (const { track, start, end } of pictures) {
    for await (const packet of new EncodedPacketSink(track).packets()) {
      const timestamp = start + packet.timestamp
      if (timestamp > end - 0.5 / DEFAULT_FPS) break
      yield packet.clone({ timestamp, sequenceNumber: -1 })
    }
  }
}

/** In seconds. */
const SOUND_PACKET = 1024 / DEFAULT_SAMPLE_RATE

/**
 * The sounds follow each other without a gap. As packets have one length, each begins up to half a packet
 * early or late, which nobody hears. Its first packet is silent, and fades out the sound before.
 */
async function* soundPackets(sounds: Placed<InputAudioTrack>[]): AsyncGenerator<EncodedPacket> {
  for (const [index, { track, start, end }] of sounds.entries()) {
    const first = Math.round(start / SOUND_PACKET)
    const isLast = index === sounds.length - 1
    const last = isLast ? end / SOUND_PACKET : Math.round(end / SOUND_PACKET) - 1
    for await (const packet of new EncodedPacketSink(track).packets()) {
      const place = first + Math.round(packet.timestamp / SOUND_PACKET)
      if (place >= last) break
      const timestamp = place * SOUND_PACKET
      const duration = Math.min(SOUND_PACKET, end - timestamp)
      yield packet.clone({ timestamp, duration, sequenceNumber: -1 })
    }
  }
}

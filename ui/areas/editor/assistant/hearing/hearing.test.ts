/*
 * Checks the way from sound to timeline: what buildNarration asks to have transcribed, what it
 * makes of the answers, and how addCaptionClips and mapSegmentsToTimeline place the lines. The
 * host is faked, and each request for a transcript is noted in a shared list, so the tests can
 * tell listening from remembering. The transcripts are cached for as long as the module lives,
 * which is why the setup changes the time of the files before each test. Tests that need another
 * answer from the host replace it after that setup.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { SpeechSpan } from '../../../../../common/speech'
import { answers } from '../../../../gallery/fakeHost'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../../gallery/sampleDocument'
import { addCaptionClips } from './addCaptionClips'
import { buildNarration } from './buildNarration'
import { mapSegmentsToTimeline } from './mapSegmentsToTimeline'

/**
 * Each transcription that was asked for, in order. A cached one adds nothing.
 */
const asked: [path: string, from?: number, to?: number][] = []
let mtime = 0
let isBroken = false

beforeEach(() => {
  asked.length = 0
  mtime++ // nothing is known from the test before
  isBroken = false
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(api.fs, 'stat').mockResolvedValue({ size: 1, mtime, isDirectory: false })
  Object.assign(answers, {
    'stt:knows_words': () => true,
    // Somebody speaks in the first second of each ten, but not in songs.
    'voice:transcribe_segments'({ filePath, part }: { filePath: string; part?: SpeechSpan }) {
      asked.push([filePath, part?.startSec, part?.endSec])
      if (isBroken) throw new Error('No sound')
      // In seconds of the file. The 170 lies just within the 180 seconds that one request may
      // hear.
      const times = filePath.includes('song') ? [] : [10, 20, 170]
      const segments = times.map((startSec) => ({
        text: 'xin chào',
        startSec,
        endSec: startSec + 1,
      }))
      return { segments }
    },
  })
})

const listen = (...[clips, own]: Parameters<typeof sampleDocument>) =>
  buildNarration(sampleDocument(clips, own), new AbortController().signal)

const song = sampleClip('song', 0, 60, { trackId: 'a1', assetId: 'song' })
const FILM = '/clips/film.mp4'

// The film clips play 20 to 25, 10 to 15 and 15 to 20, which sorted join into one part from 10 to
// 25. The silent clip adds nothing to it. Films rank before other sounds, so the song is asked for
// second.
test('the footage is heard beside a song, and of an hour only what is shown', async () => {
  const clips = [
    song,
    sampleClip('late', 0, 5, { inSec: 20, outSec: 25 }),
    sampleClip('early', 5, 2.5, { inSec: 10, outSec: 15, speed: 2 }),
    sampleClip('next', 8, 5, { inSec: 15, outSec: 20 }),
    sampleClip('silent', 20, 5, { inSec: 100, outSec: 105, silent: true }),
  ]
  const { lines, spokenClipIds, unheard } = await listen(clips)
  expect(asked).toEqual([
    [FILM, 10, 25],
    ['/clips/song.mp3', 0, 60],
  ])
  const line = { text: 'xin chào' }
  // The words at second 20 open the clip "late", so they stand at 0. Those at 10 open "early",
  // which starts at 5 and plays twice as fast, so their one second takes 0.5. The clip "next" ends
  // at 20 and gets no line of them.
  expect(lines).toEqual([
    { ...line, startSec: 0, durationSec: 1 },
    { ...line, startSec: 5, durationSec: 0.5 },
  ])
  expect([spokenClipIds, unheard]).toEqual([[], []])
  // The files have the same time of change and the same parts are wanted, so both transcripts come
  // from the cache.
  await listen(clips)
  expect(asked).toHaveLength(2)
})

test('of a long talk the first three minutes are heard, and the rest is not taken for silence', async () => {
  const { lines, unheard } = await listen([sampleClip('talk', 0, 600), song])
  // The film uses up the whole limit of 180 seconds, so nothing is left for the song and it is not
  // asked for.
  expect(asked).toEqual([[FILM, 0, 180]])
  expect(lines).toHaveLength(3)
  // The talk is unknown from where its part ends, and the song from its very start, as it has no
  // part at all.
  expect(unheard).toEqual([
    { startSec: 180, endSec: 600 },
    { startSec: 0, endSec: 60 },
  ])
})

test('a voice-over of the project sets the length, also where no words are known', async () => {
  answers['stt:knows_words'] = () => false
  // The path alone makes the song a voice-over here. That it speaks is then known without
  // listening, which is why it counts as spoken with no lines.
  const assets = SAMPLE_ASSETS.map((asset) =>
    asset.id === 'song' ? { ...asset, filePath: '/shop/voices/a.wav' } : asset,
  )
  expect(await listen([song], { assets })).toMatchObject({ lines: [], spokenClipIds: ['song'] })
  expect(asked).toEqual([])
})

test.each([
  ['sung', true, []],
  ['said', false, ['song']],
])('a sound in which something is %s', async (_, isOverMusic, spokenClipIds) => {
  // The same line comes back both times. Only the mark for music decides whether the picture
  // should follow the sound, and since it was heard, it is not unknown in either case.
  const segments = [{ text: 'yêu em', startSec: 1, endSec: 2 }]
  answers['voice:transcribe_segments'] = () => ({ segments, isOverMusic })
  const lines = [isOverMusic ? { isOverMusic } : {}]
  expect(await listen([song])).toMatchObject({ spokenClipIds, lines, unknownClipIds: [] })
})

// Unlike the voice-over above, this sound is not known to speak, and without a transcript it can't
// be told.
test('whether a sound speaks stays open where no words are known', async () => {
  answers['stt:knows_words'] = () => false
  expect(await listen([song])).toMatchObject({ spokenClipIds: [], unknownClipIds: ['song'] })
})

test('listening ends when the user gives up', async () => {
  const giveUp = new AbortController()
  const cancelled = vi.fn()
  answers['voice:transcribe_segments'] = ({ taskId }) =>
    new Promise((_, reject) => {
      // This has to be in place before the abort below, because the abort listener in hearSpeech
      // runs at once and sends the cancellation.
      answers.cancel_task = (task) => {
        cancelled(task.taskId === taskId)
        reject(new Error('Cancelled'))
        return true
      }
      giveUp.abort()
    })
  const document = sampleDocument([sampleClip('film', 0, 15), song])
  // The transcription itself fails with "Cancelled", but hearAll checks the signal first and
  // throws its reason, so giving up is not taken for a file that can't be heard.
  await expect(buildNarration(document, giveUp.signal)).rejects.toThrow('aborted')
  expect(cancelled).toHaveBeenCalledExactlyOnceWith(true)
})

test('what could not be heard is tried again', async () => {
  isBroken = true
  const clips = [sampleClip('film', 0, 15)]
  expect((await listen(clips)).lines).toEqual([])
  isBroken = false
  // Only a transcript that arrived is cached, so the second request asks again although the file
  // has not changed.
  expect((await listen(clips)).lines).toHaveLength(1)
})

const words = [
  { text: 'xin', startSec: 12, endSec: 13 },
  { text: 'chào', startSec: 13, endSec: 14 },
]
/**
 * The first segment ends before second 10, where the clip begins, so it must not get a subtitle.
 */
const segments = [
  { text: 'trước đó', startSec: 3, endSec: 5 },
  { text: 'xin chào', startSec: 12, endSec: 14, words },
]

test('subtitles stand where their words are said', () => {
  // The clip plays its file from second 10, so words said at 12 appear at 2. The words count from
  // the start of their line, which puts the first at 0 and the second at 1.
  const document = sampleDocument([sampleClip('film', 0, 10, { inSec: 10, outSec: 20 })])
  const captions = { clipId: 'film', segments, karaoke: true, anim: 'pop' } as const
  const { tracks, clips, selectedClipIds } = addCaptionClips(document, captions)
  expect(clips.slice(1)).toEqual([
    expect.objectContaining({
      id: selectedClipIds[0],
      trackId: tracks[0]?.id,
      startSec: 2,
      durationSec: 2,
      transform: expect.objectContaining({ y: 500 }),
      text: expect.objectContaining({ content: 'Xin chào', fontSize: 64, fontWeight: 700 }),
      karaoke: {
        color: '#ffe14d',
        words: [
          { text: 'xin', startSec: 0, endSec: 1 },
          { text: 'chào', startSec: 1, endSec: 2 },
        ],
      },
      transition: { kind: 'pop', durationSec: 0.18 },
    }),
  ])
  expect(tracks).toHaveLength(3)
  // Nothing to write gives back the very same document, not an equal copy.
  expect(addCaptionClips(document, { ...captions, clipId: 'gone' })).toBe(document)
  expect(addCaptionClips(document, { ...captions, segments: segments.slice(0, 1) })).toBe(document)
})

// The cut is at 13.2 and a word belongs to the side that holds its middle. "xin" has its middle at
// 12.5 and goes to the first half. "chào" has it at 13.5 and goes to the second, though it begins
// before the cut.
test('a line that was cut in two has on each side what is said there', () => {
  const halves = [
    sampleClip('first', 0, 3.2, { inSec: 10, outSec: 13.2 }),
    sampleClip('second', 3.2, 6.8, { inSec: 13.2, outSec: 20 }),
  ]
  const said = halves.flatMap((clip) => mapSegmentsToTimeline(clip, segments))
  expect(said.map(({ text, words }) => [text, words?.length])).toEqual([
    ['xin', 1],
    ['chào', 1],
  ])
})

/*
 * Runs the assistant against a fake service and a real document with undo steps. `open` sets up a
 * film and a song, `say` sends a message, and `last` reads the newest chat entry. The tests follow
 * a request from the message to the changed document, through odd answers, failures and
 * cancelling, and then cover the copy writer and the captions.
 */
import { createAtom } from '@xstate/store-react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { answers } from '../../../../gallery/fakeHost'
import { i18n } from '../../../../i18n/i18n'
import { measureLetters } from '../../../../testing/drawnLetters'
import { signIn } from '../../../../testing/signIn'
import { select } from '../../document/editorDocument'
import { sampleClip, sampleDocument } from '../../gallery/sampleDocument'
import { makeDocumentSteps } from '../../work/documentSteps'
import { makeAssistant } from './assistant'
import { offersOf } from './copyOffers'

let service: Awaited<ReturnType<typeof signIn>>
// Messages are compared in English below, so the language is set before each test, and each gets
// its own signed-in service.
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  await i18n.changeLanguage('en')
  service = await signIn()
  answers['stt:knows_words'] = () => false
})

/**
 * The clock stands at 0, so what an answer adds without `atSec` begins there. `onOutcome` isn't
 * given, since `makeAssistant` supplies it.
 */
function open() {
  const film = sampleClip('film', 0, 10)
  const song = sampleClip('song', 0, 10, { trackId: 'a1', assetId: 'song' })
  const document = createAtom(sampleDocument([film, song]))
  const steps = makeDocumentSteps(document)
  const editor = { document, clock: { currentTime: 0 }, edit: steps.edit }
  const assistant = makeAssistant(editor)
  // Can be handed over unbound, because `stop` reads its closure and not `this`.
  onTestFinished(assistant.stop)
  const say = (text: string) => {
    assistant.chat.message.set(text)
    return assistant.chat.send()
  }
  const last = () => assistant.chat.entries.get().at(-1)
  return { ...assistant, document, steps, say, last }
}

/**
 * Wraps a text the way the service delivers it, as the `content` of a JSON body.
 */
const answer = (content: string) => async () => Response.json({ content })

test('what an answer changes is one step back, and what it can’t change is told', async () => {
  const { document, steps, say, last } = open()
  const before = document.get()
  // Three commands, two of which can be applied: `t1` is reached by its alias, while `speed` is
  // refused for the song, which is sound only. Hence two applied and one skipped.
  const commands = [
    { op: 'addText', content: 'Sale', as: 't1' },
    { op: 'setText', clipId: 't1', style: { sizePx: 999 } },
    { op: 'speed', clipId: 'song', rate: 2 },
  ]
  // Words on both sides of the array: those before it are ignored, those after it come back as
  // `words`.
  service.answerNext('/server/ai/assist', answer(`Sure:\n${JSON.stringify(commands)}\nNo music.`))
  await say('Make it sell')
  expect(last()).toMatchObject({
    applied: [{ op: 'addText' }, { op: 'setText' }],
    skipped: 1,
    words: 'No music.',
  })
  // The 999 asked for was brought down to the upper limit instead of being refused.
  expect(document.get().clips.at(-1)?.text?.fontSize).toBe(260)
  // One undo has to take back both applied commands, and none may be left after it.
  steps.undo()
  expect(document.get()).toMatchObject({ clips: before.clips, tracks: before.tracks })
  expect(steps.canUndo.get()).toBe(false)
})

test('the service’s own rules do what is said, and say what they didn’t understand', async () => {
  const { document, steps, say, last } = open()
  await say('add 99k in yellow at the end')
  // The film ends at 10, so a text of 4 s "at the end" has to begin at 6.
  expect(document.get().clips.at(-1)).toMatchObject({
    startSec: 6,
    durationSec: 4,
    text: { content: '99k', color: '#ffe14d' },
  })
  steps.undo()
  await say('make it go viral')
  expect(last()).toMatchObject({ role: 'error', text: expect.stringContaining('go viral') })
  expect(steps.canUndo.get()).toBe(false)
})

// Each row holds the name, the reply and the fields expected of the last entry; other fields
// aren't compared. A refusal shows the server's own words, an empty failure its status code, and a
// request that never arrived a hint about the connection.
test.each<[string, () => Promise<Response>, object]>([
  ['no commands', answer('[]'), { applied: [], skipped: 0 }],
  ['words instead', answer('I have no music.'), { role: 'ai', text: 'I have no music.' }],
  [
    'its end missing',
    answer('[{"op":"addText","con'),
    { text: expect.stringContaining('cut off') },
  ],
  [
    'a refusal',
    async () => Response.json({ message: 'Hết lượt' }, { status: 402 }),
    { text: 'Hết lượt' },
  ],
  [
    'a failure without words',
    async () => new Response('', { status: 503 }),
    { text: 'The AI service failed (code 503).' },
  ],
  [
    'nothing',
    () => Promise.reject(new TypeError('offline')),
    { text: "Couldn't reach the AI service. Check your connection." },
  ],
])('an answer with %s changes nothing', async (_, reply, entry) => {
  const { chat, document, steps, say, last } = open()
  const before = document.get()
  service.answerNext('/server/ai/assist', reply)
  await say('x')
  expect(last()).toMatchObject(entry)
  // An unchanged document isn't enough: an empty undo step would also be wrong.
  expect([document.get(), steps.canUndo.get()]).toEqual([before, false])
  // The message stays in the box, so it can be sent again or reworded. After an answer that was
  // applied it is emptied, as the next test shows.
  expect(chat.message.get()).toBe('x')
})

test('a request goes on from the last one', async () => {
  const { chat, document, say } = open()
  service.answerNext('/server/ai/assist', answer('[{"op":"addText","content":"Summer","as":"t"}]'))
  await say('Add a title Summer')
  // The real id of the new clip. The alias `t` holds within its own answer only, so the next
  // request has to name the clip by this.
  const title = document.get().clips.at(-1)?.id
  const prompts: string[] = []
  service.answerNext('/server/ai/assist', async (request) => {
    prompts.push((await request.json()).prompt)
    return Response.json({
      content: JSON.stringify([{ op: 'setText', clipId: title, style: { color: '#ff0000' } }]),
    })
  })
  await say('no, in red, please')
  // The second prompt carries the earlier command and the id it made; without them "in red" would
  // have nothing to refer to.
  expect(prompts[0]).toContain(`"content":"Summer"`)
  expect(prompts[0]).toContain(`"made":"${title}"`)
  expect(document.get().clips.at(-1)?.text?.color).toBe('#ff0000')
  expect(chat.message.get()).toBe('')
})

test('a cancelled request can be said otherwise', async () => {
  const { chat, say } = open()
  // Never settles, so the request is sure to be still running when it is cancelled.
  service.answerNext('/server/ai/assist', () => new Promise(() => {}))
  say('add 99k')
  await expect.poll(chat.phase.get).toBe('thinking')
  chat.cancel()
  expect([chat.message.get(), chat.entries.get()]).toEqual(['add 99k', []])
})

test('one request runs at a time, and none goes on when it is cancelled or the project is closed', async () => {
  const { chat, document, say, stop } = open()
  const before = document.get()
  // Both ways of ending a request go through the same steps, on the same chat.
  for (const end of [chat.cancel, stop]) {
    const asked = vi.fn()
    let reply = (_: Response) => {}
    service.answerNext('/server/ai/assist', () => {
      asked()
      return new Promise((resolve) => {
        reply = resolve
      })
    })
    const sending = say('add 99k')
    // Wait until the service is asked: before that, `reply` is still the empty function and the
    // late answer would go nowhere.
    await expect.poll(() => asked.mock.calls).toHaveLength(1)
    // Sending while another request runs does nothing, and the words stay in the box.
    await say('and another one')
    expect([chat.phase.get(), chat.message.get()]).toEqual(['thinking', 'and another one'])
    end()
    // The answer arrives after the end and is a valid command, so it would add a text if the chat
    // still listened.
    reply(Response.json({ content: '[{"op":"addText","content":"99k"}]' }))
    await sending
    expect(asked).toHaveBeenCalledOnce()
  }
  expect([document.get(), chat.phase.get()]).toEqual([before, 'idle'])
  // One user entry from each round and no answer. Here newer words were in the box when the
  // request ended; in the test above, the box was free and took the message back.
  expect(chat.entries.get().map(({ role }) => role)).toEqual(['user', 'user'])
})

test('a failed text leaves the last one, and that goes into the video as a caption', async () => {
  measureLetters()
  const { copy, document } = open()
  copy.prompt.set(' Váy hoa ')
  service.answerNext('/server/ai/assist', answer('  Mặc là mê  '))
  await copy.write()
  // No reply is set up for this second request. It fails, and the result of the first has to
  // survive beside the problem.
  copy.kind.set('rewrite')
  await copy.write()
  expect([copy.result.get(), copy.problem.get()]).toEqual([
    '  Mặc là mê  ',
    expect.stringContaining("can't rewrite"),
  ])
  // Uses `resultKind` and not `kind`, which already says `rewrite` while the text on show came
  // from the earlier request. The spaces around it are gone once it is in the video.
  const offers = await offersOf(copy.resultKind.get(), copy.result.get())
  for (const offer of offers) copy.insert(offer, offers)
  expect(document.get().clips.at(-1)).toMatchObject({
    text: { content: 'Mặc là mê', fontSize: 64 },
    transform: { y: 500 },
  })
})

test('subtitles are made of the selected clip, and a failure says why', async () => {
  const { captions, document, steps } = open()
  vi.spyOn(api.fs, 'stat').mockResolvedValue({ size: 1, mtime: 1, isDirectory: false })
  const segments = [{ text: 'xin chào', startSec: 2, endSec: 4 }]
  answers['voice:transcribe_segments'] = () => ({ segments })
  // Nothing is selected yet, so this returns without starting a run.
  await captions.create()
  expect(captions.run.get()).toEqual({ kind: 'idle' })
  steps.edit(select, ['film'])
  await captions.create()
  expect(captions.run.get()).toEqual({ kind: 'done', count: 1 })
  expect(document.get().clips.at(-1)).toMatchObject({ startSec: 2, text: { content: 'Xin chào' } })

  // From here on the transcription throws, and the run has to end as an error instead of rejecting
  // `create`.
  answers['voice:transcribe_segments'] = () => {
    throw Object.assign(new Error('The file has no sound'), { problem: 'NO_SOUND' })
  }
  steps.edit(select, ['song'])
  await captions.create()
  expect(captions.run.get()).toMatchObject({ kind: 'error' })
})

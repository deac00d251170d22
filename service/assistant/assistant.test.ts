/*
 * Sends requests through the whole router and checks what the assistant answers. The first tests
 * have no language model, so built-in rules turn wishes in English and Vietnamese into commands,
 * or refuse with 422 and a hint. The later ones start a small HTTP server that plays the model,
 * and look at what it was asked and at how its failures are told, with 502. Each call of `ask`
 * makes a new account, so nothing carries over between requests.
 */
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { formatAiTimelineRow, REQUEST_MARK } from '../../common/editor/aiTimeline'
import { createRouter, type Surroundings } from '../router'
import { signedInState } from '../signedInState'
import { newAccount } from '../state'
import { makeLanguageModel } from './languageModel'

/**
 * Calls the router directly, without a port. The token has to be the one given to `signedInState`.
 * The result is the HTTP status together with the fields of the JSON body.
 */
async function ask(body: object, surroundings?: Surroundings, language = 'en') {
  const service = createRouter(signedInState(newAccount('Lan'), 'secret'), surroundings)
  const answer = await service.fetch(
    new Request('http://127.0.0.1/server/ai/assist', {
      method: 'POST',
      headers: {
        Authorization: 'Bearer secret',
        'Accept-Language': language,
        'Content-Type': 'application/json',
      },
      body: JSON.stringify(body),
    }),
  )
  return { status: answer.status, ...(await answer.json()) }
}

/**
 * The label reads like a wish on purpose: it stands in the prompt too, and must not become a
 * command. Only what follows REQUEST_MARK counts.
 */
const clip = (id: string, kind: 'video' | 'audio', durationSec: number) =>
  formatAiTimelineRow({
    id,
    kind,
    label: 'add "x" at the end',
    track: 'V1',
    startSec: 0,
    durationSec,
    speed: 1,
  })
const FILM = [clip('film', 'video', 12), clip('song', 'audio', 180)].join('\n')

const edit = (request: string, timeline = FILM) =>
  ask({ kind: 'edit', prompt: `${timeline}\n\n${REQUEST_MARK}${request}` })

const YELLOW = { style: { color: '#ffe14d' } }
/**
 * The film lasts 12 seconds, so a text of 4 seconds starts at 12 − 4 = 8. If the song of 180
 * seconds counted, it would start at 176.
 */
const AT_END = { atSec: 8, durationSec: 4 }
const warm = { op: 'color', preset: 'warm', clipId: 'film' }

// Commas separate wishes, but not inside quotes, and neither the point in 2.5 nor a line break
// within a wish ends it. Vietnamese is understood without its accents as well, and with accents in
// decomposed form (NFD).
test.each([
  ['add 99k in yellow at the end', [{ op: 'addText', content: '99k', ...YELLOW, ...AT_END }]],
  ['Thêm giá 199.000đ màu vàng ở cuối video nhé', [{ content: '199.000đ', ...YELLOW, ...AT_END }]],
  [
    'add "Salt, and pepper" at the top for 2.5 seconds, mute the video',
    [{ content: 'Salt, and pepper', style: { offsetY: -640 }, durationSec: 2.5 }, { op: 'mute' }],
  ],
  [
    'make the colours warmer, add a title that flies in',
    [warm, { preset: 'title', animation: 'slideUp' }],
  ],
  ['thêm chữ Giảm giá 50% ở đầu video', [{ content: 'Giảm giá 50%', atSec: 0 }]],
  ['viết chữ Khai trương lên đầu video', [{ content: 'Khai trương', atSec: 0 }]],
  ['thêm chữ Khai trương ngay đầu video', [{ content: 'Khai trương', atSec: 0 }]],
  [
    'add a title Summer sale at the start in red',
    [{ content: 'Summer sale', preset: 'title', style: { color: '#ff5470' }, atSec: 0 }],
  ],
  [
    'add the text Free shipping,\nat the top, in yellow',
    [{ content: 'Free shipping', style: { color: '#ffe14d', offsetY: -640 } }],
  ],
  [
    'them chu "Giam gia 50%" mau vang o cuoi, lam mau am hon',
    [{ content: 'Giam gia 50%', ...YELLOW, ...AT_END }, warm],
  ],
  ['tắt tiếng đi'.normalize('NFD'), [{ op: 'mute' }]],
  ['làm màu ấm hơn, thêm tiêu đề bay vào', [warm, { preset: 'title', animation: 'slideUp' }]],
  ['Make it black and white and close the gaps.', [{ preset: 'mono' }, { op: 'closeGaps' }]],
])('without a language model it does a few things: %s', async (request, commands) => {
  const { content } = await edit(request)
  // `toMatchObject` wants exactly as many commands as listed, in this order, but lets each have
  // more fields than are named here.
  expect(JSON.parse(content)).toMatchObject(commands)
})

// One part that isn't understood refuses the whole request, even if another part is clear. The
// message names just that part: of the second request only “make it go viral”.
test.each([
  ['make it go viral', 'make it go viral'],
  ['add 99k at the end and make it go viral', 'make it go viral'],
  ['add 99k in fuchsia', 'add 99k in fuchsia'],
  ['add the text "Sale" with a bow', 'add the text "Sale" with a bow'],
])('it changes nothing where it doesn’t understand all: %s', async (request, named) => {
  const { status, message } = await edit(request)
  expect(status).toBe(422)
  expect(message).toContain(`I didn't understand “${named}”`)
})

test.each([
  ['add music', 'open Media'],
  ['them phu de', 'Auto subtitles'],
  ['làm lại như lúc nãy', 'click Undo'],
  ['no, in red, please', 'click it on the timeline'],
  ['đổi sang màu đỏ', 'click it on the timeline'],
  ['cho chu to hon', 'click it on the timeline'],
  ['xoá chữ đó đi', 'click it on the timeline'],
])('it says how the user does by hand what it can’t: %s', async (request, told) => {
  // The hints are in English even for Vietnamese requests, because `ask` sends `en` as
  // Accept-Language.
  const { status, message } = await edit(request)
  expect([status, message]).toEqual([422, expect.stringContaining(told)])
})

// Without quotes, these words may describe the text instead of being it, or run on into its size
// or place, as in “Free shipping in big letters”. A guess would put wrong words into the film.
test.each([
  'add a title about dresses',
  'add text Free shipping in big letters',
  'add the words Salt and pepper',
  'thêm chữ Shop Lan ở góc trên bên phải',
  'thêm chữ giống video mẫu',
  'thêm chữ tên shop',
  'them chu thu hut',
  'thêm tiêu đề bắt mắt',
  'thêm chữ kêu gọi mua hàng',
  'add text my shop name',
])('it asks for quotes where it doesn’t know what the text is: %s', async (request) => {
  const { status, message } = await edit(request)
  expect([status, message]).toEqual([422, expect.stringContaining('between quotes')])
})

test('it drafts simple texts from what the user says, and admits what it can’t do', async () => {
  const prompt = 'Váy hoa mùa hè, vải mát, 199.000đ'
  const { content } = await ask({ kind: 'hashtags', prompt })
  // Each part between commas becomes a tag without accents, spaces and points, so 199.000đ gives
  // #199000d. The last three tags don't come from the prompt.
  expect(content).toBe('#vayhoamuahe #vaimat #199000d #tiktokshop #muasam #xuhuong')
  expect((await ask({ kind: 'script', prompt })).content).toContain('\nvải mát\n199.000đ\n')
  // Rewriting is refused without a model.
  expect(await ask({ kind: 'rewrite', prompt })).toMatchObject({ status: 422 })
})

interface Asked {
  path: string | undefined
  key: string | undefined
  body: unknown
}

/** A language model that answers this. */
async function startModel(status: number, answer: string) {
  // Filled as requests arrive, so tests read it after their calls of `ask`.
  const asked: Asked[] = []
  const server = createServer(async (request: IncomingMessage, response) => {
    const { url: path, headers } = request
    asked.push({ path, key: headers.authorization, body: await json(request) })
    response.writeHead(status).end(answer)
  })
  // Port 0 lets the system choose a free one, which `address()` knows only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const { port } = server.address() as AddressInfo
  // Ends with a slash, yet the path that is asked for must not get two in a row.
  const address = `http://127.0.0.1:${port}/v1/`
  return { asked, languageModel: makeLanguageModel({ address, key: 'sk-1', model: 'm' }) }
}

const saying = (content: string) => JSON.stringify({ choices: [{ message: { content } }] })

test('a language model gets the prompt as it is, and for texts what is wanted of it', async () => {
  const { asked, languageModel } = await startModel(200, saying('Here: []'))
  expect(await ask({ kind: 'edit', prompt: 'P' }, { languageModel })).toEqual({
    status: 200,
    content: 'Here: []',
  })
  // This answer is not looked at: what counts is the system message that a hook gets and an edit
  // doesn't.
  await ask({ kind: 'hook', prompt: 'P' }, { languageModel })
  const user = { role: 'user', content: 'P' }
  const common = { path: '/v1/chat/completions', key: 'Bearer sk-1' }
  const system = { role: 'system', content: expect.stringContaining('five opening lines') }
  expect(asked).toEqual([
    { ...common, body: { model: 'm', messages: [user] } },
    { ...common, body: { model: 'm', messages: [system, user] } },
  ])
})

// Status 200 alone proves nothing: the reply may be a web page, far too long (11 × 2^20 characters
// here), empty, or cut off, which `finish_reason` tells with `length`. The 401 reply repeats the
// key, as the message must not.
test.each([
  [401, '{"error":"Incorrect API key provided: sk-1"}', /refused its access key.*\(401\)/],
  [404, 'no such model', /refused the request. \(404\)/],
  [200, '<p>Welcome to our WiFi</p>', /Something else answered/],
  [200, saying('on and on, '.repeat(2 ** 20)), /Something else answered/],
  [200, '{"choices":[{"message":{"content":null},"finish_reason":"stop"}]}', /wrote nothing/],
  [200, '{"choices":[{"message":{"content":"Buy"},"finish_reason":"length"}]}', /ran out of room/],
])('what went wrong with it is told without its key: %i', async (status, answer, told) => {
  const { languageModel } = await startModel(status, answer)
  const { message, ...rest } = await ask({ kind: 'edit', prompt: 'P' }, { languageModel })
  // `rest` has to be the status alone, so no other field can carry the model's reply along.
  expect([rest, message]).toEqual([{ status: 502 }, expect.stringMatching(told)])
  expect(message).not.toContain('sk-1')
})

test('the privacy page names whoever gets the texts', async () => {
  // Sends no Authorization header, for the page can be read without signing in.
  const read = async (surroundings?: Surroundings) => {
    const service = createRouter(signedInState(newAccount('Lan'), 'secret'), surroundings)
    const page = await service.fetch(
      new Request('http://127.0.0.1/privacy', { headers: { 'Accept-Language': 'en' } }),
    )
    return page.text()
  }
  const nowhere = 'sends it nowhere'
  expect(await read()).toContain(nowhere)
  // No request goes to this address. The page shows only its host.
  const languageModel = makeLanguageModel({ address: 'https://model.example/v1', key: 'sk-1' })
  const page = await read({ languageModel })
  expect(page).toContain('sends to model.example: what you type')
  expect(page).not.toContain(nowhere)
})

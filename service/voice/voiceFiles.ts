import { type Context, Hono } from 'hono'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import type { Seal } from '../seal'
import type { VoiceSurroundings } from './surroundings'

export type VoiceFiles = ReturnType<typeof createVoiceFiles>

/** Lets whoever has its address do one thing with one file. */
interface Link {
  does: 'PUT' | 'GET'
  id: string
  contentType: string
  /** Milliseconds since the epoch; without it, the link ends with the service. */
  until?: number
}

const VALID_MS = 3600_000
const WAV = 'audio/wav'

/** The recordings and finished voices, which are sent and fetched by links instead of a token. */
export function createVoiceFiles(
  seal: Seal,
  { address, files }: Pick<VoiceSurroundings, 'address' | 'files'>,
) {
  const linkTo = (origin: string, link: Link) =>
    `${origin}/voice-files?${new URLSearchParams({ key: seal.keyFor(JSON.stringify(link)) })}`

  async function write(id: string, bytes: ReadableStream) {
    await files.remove(id)
    try {
      await files.append(id, 0, bytes as ReadableStream & AsyncIterable<Uint8Array>)
    } catch (error) {
      await files.remove(id) // or what there is of it would count as the whole file
      throw error
    }
  }

  function openLink(c: Context, does: Link['does']): Link | null {
    const link = parseJsonOrNull(seal.textOf(c.req.query('key') ?? '') ?? '') as Link | null
    return link?.does === does && (link.until ?? Infinity) > Date.now() ? link : null
  }

  return {
    size: files.size,
    remove: files.remove,
    read: (id: string) => new Response(files.read(id)).blob(),
    write: (id: string, bytes: Uint8Array) => write(id, new Blob([bytes as BlobPart]).stream()),

    uploadUrl: async (id: string, contentType = '') =>
      linkTo(await address(), { does: 'PUT', id, contentType, until: Date.now() + VALID_MS }),
    downloadUrl: async (id: string) =>
      linkTo(await address(), { does: 'GET', id, contentType: WAV, until: Date.now() + VALID_MS }),
    /** Leads to the service itself, where the page can play it. */
    previewUrl: (c: Context, id: string) =>
      linkTo(new URL(c.req.url).origin, { does: 'GET', id, contentType: WAV }),

    /** Answers as a published object store does. */
    routes: new Hono()
      .put('/', async (c) => {
        const link = openLink(c, 'PUT')
        if (!link) return c.text('ExpiredRequest', 403)
        if ((c.req.header('Content-Type') ?? '') !== link.contentType) {
          return c.text('SignatureDoesNotMatch: the link is for another type of content.', 403)
        }
        const size = Number(c.req.header('Content-Length'))
        if (!size) return c.text('MissingContentLength', 411)
        if (!(await files.hasRoomFor({ id: link.id, size })))
          return c.text('The disk is full.', 507)
        await write(link.id, c.req.raw.body ?? new ReadableStream()).catch(() => {})
        if ((await files.size(link.id)) === size) return c.body(null, 200)
        await files.remove(link.id)
        return c.text('IncompleteBody', 400)
      })
      .get('/', async (c) => {
        const link = openLink(c, 'GET')
        if (!link) return c.text('ExpiredRequest', 403)
        const size = await files.size(link.id)
        if (!size) return c.text('NoSuchKey', 404)
        return c.body(files.read(link.id), 200, {
          'Content-Type': link.contentType,
          'Content-Length': String(size),
        })
      }),
  }
}

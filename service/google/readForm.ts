import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import { Busboy } from '@fastify/busboy'
import type { ReadForm } from './google'

/** Files may be larger than the memory, so they are passed on as they come. */
export const readForm: ReadForm = async (request, keep) => {
  const fields = new URLSearchParams()
  const kept: Promise<void>[] = []
  const form = new Busboy({
    headers: { 'content-type': request.headers.get('Content-Type') ?? '' },
  })
  form.on('field', (name, value) => fields.append(name, value))
  form.on('file', (_, bytes, name, _encoding, mimeType) => {
    if (!name) return bytes.resume() // none was chosen
    form.once('error', () => bytes.destroy()) // or who reads it would wait for ever
    kept.push(keep({ name, mimeType, bytes }, fields))
    kept.at(-1)?.catch((error) => form.destroy(error))
  })
  await pipeline(Readable.fromWeb(request.body as ReadableStream), form)
  await Promise.all(kept)
  return fields
}

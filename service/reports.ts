import { Hono } from 'hono'
import { HTTPException } from 'hono/http-exception'
import { z } from 'zod'
import { record, text } from '../common/checks'
import { parseJsonOrNull } from '../common/parseJsonOrNull'

type Properties = Record<string, unknown>

/** A failure or an upload, as the application tells of it. */
export interface Report {
  event: string
  /** An ISO date. */
  timestamp: string
  properties: Properties
}

const MOST_KEPT = 50
const LONGEST_PROPERTIES = 20_000
/** The library sends up to ten megabytes at once. */
const LONGEST_BODY = 12_000_000

const report = z.object({
  event: text.max(200),
  timestamp: text.max(40),
  properties: record<Properties>(),
})
const sent = z.object({ batch: z.array(report) })

/** Stands in for the analytics service that `posthog-node` sends to. */
export const reports = (state: { reports: Report[] }) =>
  new Hono().post('/i/v1/analytics/events', async (c) => {
    const { data } = sent.safeParse(parseJsonOrNull(await readBody(c.req.raw)))
    if (!data) throw new HTTPException(400)
    const batch = data.batch.map((report) => ({
      ...report,
      properties: shortened(report.properties),
    }))
    state.reports = [...state.reports, ...batch].slice(-MOST_KEPT)
    return c.json({ results: {} })
  })

async function readBody({ headers, body }: Request) {
  const isPacked = headers.get('Content-Encoding') === 'gzip'
  const unpacked = isPacked ? body?.pipeThrough(new DecompressionStream('gzip')) : body
  let text = ''
  for await (const part of unpacked?.pipeThrough(new TextDecoderStream()) ?? []) {
    text += part
    if (text.length > LONGEST_BODY) throw new HTTPException(413)
  }
  return text
}

/** Leaves out the longest ones, such as a screenshot, where all together are too long. */
function shortened(properties: Properties): Properties {
  let room = LONGEST_PROPERTIES
  const shortestFirst = Object.entries(properties)
    .map((property) => ({ property, length: JSON.stringify(property).length }))
    .sort((a, b) => a.length - b.length)
  const kept = shortestFirst.filter(({ length }) => {
    room -= length
    return room >= 0
  })
  return Object.fromEntries(kept.map(({ property }) => property))
}

import type { Context } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { HTTPException } from 'hono/http-exception'
import type { z } from 'zod'

/** For what anybody on this computer may send: a body without an end would fill the memory. */
export const smallBody = bodyLimit({ maxSize: 100_000 })

/** The request's JSON. One that lacks something is answered with 400. */
export async function bodyOf<Body>(c: Context, form: z.ZodType<Body>): Promise<Body> {
  const checked = form.safeParse(await c.req.json().catch(() => undefined))
  if (!checked.success) throw new HTTPException(400)
  return checked.data
}

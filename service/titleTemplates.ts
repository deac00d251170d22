/*
 * Serves the designs that users keep for their teams, and the pictures in them. All designs are in
 * one list of the state, each with its team and its owner: reading goes by the active team,
 * changing by the owner. Pictures are stored apart under random names, and the config text of a
 * design is the only link to them, which is why removal searches that text. Changes put new
 * objects and lists in place of the old ones, so that adding and sharing can be undone by
 * comparing identities.
 */
import { type Context, Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { z } from 'zod'
import { flag, text } from '../common/checks'
import { parseJsonOrNull } from '../common/parseJsonOrNull'
import { mergeFreeformConfig } from '../common/titles/freeformConfig'
import {
  isTitle,
  SAVED_TEMPLATE_NAME_MAX,
  type SavedTemplateRecord,
  TEMPLATE_IMAGES,
} from '../common/titles/savedTemplates'
import { bodyOf } from './body'
import { randomText, type SignedIn, type UserState } from './session'
import type { StoredFiles } from './storedFiles'
import { ownTeam, type TeamsState } from './teams'

/** A design that a user keeps for one of their teams. */
export interface KeptTemplate extends Omit<SavedTemplateRecord, 'mine' | 'ownerName'> {
  /**
   * The team that was active when the design was made, or the owner's user id where none was.
   * partDesigns may change it later.
   */
  teamId: string
  ownerId: string
}

interface TitleTemplatesState {
  accounts: UserState[]
  /** The latest ones first. */
  titleTemplates: KeptTemplate[]
}

type Member = UserState & TeamsState

/**
 * Names are trimmed before they are measured, so one of spaces alone is refused. The config is
 * parsed and merged only for the check: what passes on is the text as it was sent.
 */
const newTemplate = z.object({
  name: text.trim().min(1).max(SAVED_TEMPLATE_NAME_MAX),
  templateId: text.max(60),
  config: text
    .max(200_000) // without its pictures
    .refine((config) => isTitle(mergeFreeformConfig(parseJsonOrNull(config)))),
  shared: flag,
})

/** Larger than any picture that the application puts into a design. */
const LARGEST_IMAGE_BYTES = 20_000_000

/**
 * Without an active team, the user's own id stands for one, so that designs still have a place.
 */
const activeTeam = ({ user, teams }: Member) =>
  teams.find(({ isActive }) => isActive)?.teamId ?? user.id

export function titleTemplates(state: TitleTemplatesState, images: StoredFiles) {
  const nameOf = (id: string) => state.accounts.find(({ user }) => user.id === id)?.user.name ?? ''

  // A design of somebody else is not found, just like an unknown id.
  const ownTemplate = (c: Context<SignedIn<Member>>) =>
    state.titleTemplates.find(
      ({ id, ownerId }) => id === c.req.param('id') && ownerId === c.var.account.user.id,
    )

  /** Removes the pictures of a design, but for those that another one shows too. */
  async function removeImages({ config }: KeptTemplate) {
    // Looks for the names that the upload route gives, 64 hex digits and an ending, wherever they
    // are in the text, so the structure of a config does not matter.
    for (const [name] of config.matchAll(/[0-9a-f]{64}\.[a-z]+/g)) {
      // The design must have left the list before this runs, or it would count as a user of its
      // own pictures and none would be removed.
      const isUsed = state.titleTemplates.some((other) => other.config.includes(name))
      if (!isUsed) await images.remove(name)
    }
  }

  return new Hono<SignedIn<Member>>()
    .get('/', (c) => {
      const { account } = c.var
      // The second filter has to follow the map, which works out whose design it is and drops the
      // ids of team and owner from the answer.
      const templates = state.titleTemplates
        .filter(({ teamId }) => teamId === activeTeam(account))
        .map(({ teamId, ownerId, ...template }) => ({
          ...template,
          mine: ownerId === account.user.id,
          ownerName: nameOf(ownerId),
        }))
        .filter(({ mine, shared }) => mine || shared)
      return c.json({ templates })
    })
    .post('/', async (c) => {
      const { account } = c.var
      const template = await bodyOf(c, newTemplate)
      const added = {
        id: crypto.randomUUID(),
        teamId: activeTeam(account),
        ownerId: account.user.id,
        ...template,
      }
      state.titleTemplates = [added, ...state.titleTemplates]
      // Filters the list as it is by then instead of restoring the earlier one, so designs that
      // other requests added meanwhile stay.
      c.var.ifNotKept(() => {
        state.titleTemplates = state.titleTemplates.filter((other) => other !== added)
      })
      return c.json({})
    })
    .post('/images', bodyLimit({ maxSize: LARGEST_IMAGE_BYTES }), async (c) => {
      const { file } = await c.req.parseBody().catch(() => ({ file: '' }))
      // A text field, a missing one and a form that could not be parsed all end here.
      if (typeof file !== 'object' || !('stream' in file)) return c.body(null, 400)
      // The ending is the only record of the type: "image/svg+xml" is kept as "svg", and
      // templateImages makes the full type of it again.
      const ending = /^image\/(png|jpeg|webp|svg)/.exec(file.type)?.[1]
      if (!ending) return c.body(null, 415)
      const id = `${randomText()}.${ending}`
      if (!(await images.hasRoomFor({ id, size: file.size }))) return c.body(null, 507)
      await images.append(id, 0, file.stream() as ReadableStream & AsyncIterable<Uint8Array>)
      return c.json({ url: TEMPLATE_IMAGES + id })
    })
    .patch('/:id', async (c) => {
      const change = await bodyOf(c, z.object({ shared: flag }))
      const own = ownTemplate(c)
      if (!own) return c.notFound()
      const changed = { ...own, ...change }
      // Works in both directions by identity. The undo finds nothing to replace if a later request
      // has already changed or removed the design.
      const replace = (one: KeptTemplate, other: KeptTemplate) => {
        state.titleTemplates = state.titleTemplates.map((template) =>
          template === one ? other : template,
        )
      }
      replace(own, changed)
      c.var.ifNotKept(() => replace(changed, own))
      return c.json({})
    })
    .delete('/:id', async (c) => {
      const own = ownTemplate(c)
      // For an unknown id or another user's design, own is undefined, so the list keeps all its
      // entries and the answer is the same.
      state.titleTemplates = state.titleTemplates.filter((template) => template !== own)
      if (own) await removeImages(own)
      return c.json({})
    })
}

/** Who leaves a team keeps the designs that they made in it. What they shared stays there too. */
export function partDesigns(
  state: TitleTemplatesState,
  { user, teams }: Member,
  left: { teamId: string; ownerId: string },
) {
  const teamId = ownTeam({ teams })?.teamId ?? user.id
  // An unshared design moves along with the user. A shared one becomes two: the original keeps its
  // id and goes to the owner given in left, and an unshared copy with a new id moves along. Both
  // name the same pictures, which therefore last until neither design is there.
  state.titleTemplates = state.titleTemplates.flatMap((template) => {
    if (template.teamId !== left.teamId || template.ownerId !== user.id) return template
    const own = { ...template, teamId, shared: false }
    return template.shared
      ? [
          { ...template, ...left },
          { ...own, id: crypto.randomUUID() },
        ]
      : own
  })
}

/** The pictures themselves. An address that nobody can guess stands in place of a token. */
export const templateImages = (images: StoredFiles) =>
  new Hono().get('/:name{[0-9a-f]+\\.(png|jpeg|webp|svg)}', async (c) => {
    const name = c.req.param('name')
    const size = await images.size(name)
    // A size of 0 counts as missing.
    if (!size) return c.notFound()
    // The type comes from the name: "ab12.svg" gives "svg" and then "image/svg+xml", while
    // "ab12.png" gives "image/png".
    return c.body(images.read(name), 200, {
      'Content-Type': `image/${name.replace(/.+\./, '').replace('svg', 'svg+xml')}`,
      'Content-Length': String(size),
      // A drawing may hold scripts, which would run as pages of this service do.
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
      'X-Content-Type-Options': 'nosniff',
    })
  })

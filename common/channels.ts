import { z } from 'zod'
import type { ProjectMeta } from './projects'

/** One request channel: how its arguments are checked, and the type of its answer. */
export interface Channel<Args extends z.ZodType[] = z.ZodType[], Result = unknown> {
  args: Args
  /** Carries the type only; it has no value. */
  result?: Result
}

const takes = <Args extends z.ZodType[]>(...args: Args) => ({
  answers: <Result = void>(): Channel<Args, Result> => ({ args }),
})

/** A record that is passed on as it came; only its being a record is checked. */
const record = <T extends object>() =>
  z.custom<T>((value) => typeof value === 'object' && value !== null && !Array.isArray(value))

const text = z.string()

/**
 * Every request the page may make of the host. The bridge's allow-list, the page's client and the
 * host's registry are derived from this table.
 */
export const channels = {
  ping: takes().answers<string>(),
  list_projects: takes().answers<ProjectMeta[]>(),
  create_project: takes(z.object({ name: text, parentPath: text })).answers<ProjectMeta>(),
  draft_example_to_replace: takes(record<{ a: 1 }>()).answers(),
}

export type Channels = typeof channels
export type ChannelName = keyof Channels
/** The arguments of a channel, as a tuple. */
export type ChannelArgs<Name extends ChannelName> = {
  [Index in keyof Channels[Name]['args']]: z.infer<Channels[Name]['args'][Index]>
}
export type ChannelResult<Name extends ChannelName> = Exclude<Channels[Name]['result'], undefined>

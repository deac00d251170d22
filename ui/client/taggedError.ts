import { describeError } from './logging'

/** A class of errors with this name. The fields that one is built with become its own. */
export const taggedErrorClass = <Tag extends string>(tag: Tag) =>
  class TaggedError extends Error {
    static {
      TaggedError.prototype.name = tag
    }
    readonly _tag = tag

    constructor(fields: object) {
      super()
      Object.assign(this, fields)
    }
  } as new <Fields extends object>(
    fields: Fields,
  ) => Error & Readonly<Fields> & { _tag: Tag }

/** A request to the host that failed, such as "trashItem". */
export class NativeCommandError extends taggedErrorClass('NativeCommandError')<{
  command: string
  cause: unknown
}> {
  override get message(): string {
    return `${this.command}: ${describeError(this.cause)}`
  }
}

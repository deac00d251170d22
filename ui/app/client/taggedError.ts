import { Data } from 'effect'
import { describeError } from './logging'

export const taggedErrorClass = Data.TaggedError

/** A native command that failed inside an effect, such as "trashItem". */
export class NativeCommandError extends taggedErrorClass('NativeCommandError')<{
  command: string
  cause: unknown
}> {
  override get message(): string {
    return `${this.command}: ${describeError(this.cause)}`
  }
}

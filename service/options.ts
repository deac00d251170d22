import type { Speaker } from '../common/speaker'
import type { LanguageModelSettings } from './assistant/languageModel'

export interface Resources {
  /** Holds the programs and models that the first start downloads. */
  resourcesDir: string
  /** Its folder `releases` holds the published releases of the application. */
  publishedDir: string
}

export interface ServiceOptions extends Resources {
  /** Reads texts aloud; a tone takes its place. */
  speaker?: Speaker
  /** What the assistant answers with, if there is one. */
  languageModel?: LanguageModelSettings
  /** What outlives the service. */
  kept: {
    folder: string
    /** The same at each start, so that pages which are open in the browser find the service again. */
    port: number
    /** Null when there is no such file. */
    read(file: string): Promise<string | null>
    /** Replaces a file whole. */
    write(file: string, text: string): Promise<void>
  }
}

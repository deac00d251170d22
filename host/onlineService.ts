import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Speaker } from '../common/speaker'
import type { FileServer } from './lib/askServer'
import { assetsDir } from './lib/assets/assetsPath'
import { enqueueWrite, readFileGraceful, writeFileAtomic } from './lib/atomicFile'
import { log } from './lib/log'
import { makeSpeaker } from './modelSpeaker'
import { usualPort } from './shell/LoopbackServer'

interface Running {
  address: string
  stop(): Promise<void>
}

const GOOGLE: FileServer = { host: 'www.googleapis.com' }

/** Where the published service has the voices; any host below this name. */
const VOICE_STORE: FileServer = { host: '.r2.cloudflarestorage.com' }

/** A language model for the service's assistant. */
interface LanguageModelSettings {
  address: string
  key?: string
  model?: string
}

/** From the environment; undefined where the assistant does without a language model. */
export function languageModelSettings({
  QUORVANE_ASSISTANT: address,
  QUORVANE_ASSISTANT_KEY: key,
  QUORVANE_ASSISTANT_MODEL: model,
}: NodeJS.ProcessEnv): LanguageModelSettings | undefined {
  return address ? { address, key, model } : undefined
}

interface Resources {
  resourcesDir: string
  publishedDir: string
}

/** What `service/` offers. */
export interface ServiceProgram {
  startService(
    options: Resources & {
      speaker: Speaker
      languageModel?: LanguageModelSettings
      kept: {
        folder: string
        port: number
        read(file: string): Promise<string | null>
        write(file: string, text: string): Promise<void>
      }
    },
  ): Promise<
    Running & {
      google(): Promise<FileServer>
      tiktok(): Promise<{ address: string }>
      addressForUser(address: string): Promise<string>
    }
  >
  /** Only the programs and models that the application downloads. */
  startReleases(resources: Resources): Promise<Running>
}

/** Answers where the online service is, having started the one for this computer if none is given. */
export async function findService(
  { startService, startReleases }: ServiceProgram,
  given: string | undefined,
  { appDataDir, ...resources }: Resources & { appDataDir: string },
) {
  if (given !== undefined) {
    const { address: releases, stop } = await startReleases(resources)
    const addressForUser = async (url: string) => url
    return {
      address: given,
      releases,
      stop,
      addressForUser,
      google: async () => GOOGLE,
      voiceStore: async () => VOICE_STORE,
      tiktokSite: async () => null,
    }
  }
  const folder = join(appDataDir, 'service')
  const write = (file: string, text: string) =>
    enqueueWrite(file, text, async (latest) => {
      await mkdir(folder, { recursive: true, mode: 0o700 }) // for this user's eyes only
      await writeFileAtomic(file, latest)
    })
  const speaker = makeSpeaker({
    resourcesDir: resources.resourcesDir,
    assetsDir: assetsDir(appDataDir),
  })
  const { address, stop, google, tiktok, addressForUser } = await startService({
    ...resources,
    speaker,
    languageModel: languageModelSettings(process.env),
    kept: {
      folder,
      port: usualPort(folder),
      read: (file) => readFileGraceful(file).catch(logged),
      write: (file, text) => write(file, text).catch(logged),
    },
  })
  return {
    address,
    releases: address,
    async stop() {
      await stop()
      await speaker.stop()
    },
    google,
    voiceStore: google,
    /** What stands in for TikTok; null for the real one. */
    tiktokSite: async () => (await tiktok()).address,
    /** What the browser is to open in place of this address. */
    addressForUser,
  }
}

function logged(error: unknown): never {
  log.error('[service] its state is out of reach', error)
  throw error
}

/** The address in its normal form, to which paths can be added. */
export function serviceAddress(text: string) {
  const url = URL.canParse(text) ? new URL(text) : null
  if (!url || !/^https?:$/.test(url.protocol)) {
    throw new Error(
      `--service needs a web address such as https://service.example.com, not "${text}".`,
    )
  }
  return url.origin + url.pathname.replace(/\/+$/, '')
}

/*
 * Puts a global `api` in place that notes each `invoke` in `asked` and then answers it from the
 * drafts and files of `host`. Tests steer it by replacing `download`, holding downloads back or
 * refusing a save, and read the calls through `requests`. A channel without an answer gives
 * undefined.
 */
import { vi } from 'vitest'
import type { ChannelName } from '../../common/channels'

/** A host that keeps the drafts of a project in `/shop`, and fetches voices from anywhere. */
export function stubVoiceHost() {
  const asked = vi.fn()
  let refusal: object | null = null
  const host = {
    asked,
    /** By their names, as the disk has them. */
    drafts: new Map<string, string>(),
    files: new Set(['/shop']),
    /** What comes of a download. */
    download: (_url: string): unknown => null,
    /** Until the returned function is called, no download ends. */
    holdDownloads() {
      // The promise runs its callback at once, so `finish` is already the real one when it is
      // returned.
      let finish = () => {}
      const held = new Promise<void>((resolve) => {
        finish = resolve
      })
      // All later downloads wait for this same promise, and once it is resolved they pass without
      // waiting.
      host.download = () => held
      return finish
    },
    /** Once. */
    refuseSave(error: { name: string; reason: string }) {
      refusal = error
    },
    requests: (channel: ChannelName) =>
      asked.mock.calls.filter(([name]) => name === channel).map(([, args]) => args),
  }
  const readDraft = ({ name = '' }) => host.drafts.get(name) ?? null
  const answers: Partial<Record<ChannelName, (args: Record<string, string>) => unknown>> = {
    'draft:load': readDraft,
    'draft:look': readDraft,
    'draft:save'({ name = '', text = '' }) {
      const error = refusal
      // Cleared before throwing, so that the next save succeeds.
      refusal = null
      if (error) throw Object.assign(new Error(), error)
      host.drafts.set(name, text)
    },
    'drive:source_key': () => new Promise(() => {}),
    // The file appears only after the download, so a failed or held one leaves none behind.
    async 'voice:download_file'({ url = '', savePath = '' }) {
      await host.download(url)
      host.files.add(savePath)
    },
  }
  vi.stubGlobal('api', {
    async invoke(channel: ChannelName, args: Record<string, string>) {
      // Noted before it is answered, so calls that fail or hang are counted as well.
      asked(channel, args)
      return answers[channel]?.(args)
    },
    on: () => () => {},
    fs: {
      exists: async (path: string) => host.files.has(path),
      stat: async () => ({ mtime: 0 }),
      // In `/shop`, the file `/shop/a.mp3` splits into "" and "a.mp3", and the latter is listed.
      // `/shop` itself has no second piece and drops out.
      readdir: async (folder: string) =>
        [...host.files].flatMap((path) => path.split(`${folder}/`)[1] ?? []),
      // Only noted: the file stays in `host.files`.
      trash: async (path: string) => asked('fs:trash', path),
    },
    path: { join: (...parts: string[]) => parts.join('/') },
  })
  return host
}

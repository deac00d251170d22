/*
 * Turns the caption and settings of an upload into a list of fields, each able to read its own
 * state from the page and to change it. `fillForm` reads them all in order, has `studio.make`
 * repair those that were wrong, and reads them all again. It therefore returns only after a
 * reading in which every field was right, and nothing is pressed or typed after that reading.
 */
import { TikTokError, type TikTokFailure } from '../errors'
import type { UploadParams } from '../protocol'
import { hasCaption, writeCaption } from './caption'
import type { StudioPage } from './StudioPage'
import { isAtTime, setTime } from './schedule'
import { AUDIENCE, IS_LOCKED, IS_ON, MORE, SWITCHES } from './site'

/** One thing that is asked of a post. */
interface Field {
  name: string
  isRight(): Promise<boolean>
  /**
   * `tries` is 0, 1, 2 within one call of `studio.make` and starts at 0 again in the next round.
   * The caption chooses its way of typing by it.
   */
  change(tries: number): Promise<void>
  /** What it is called when the page doesn't take it. */
  failure?: TikTokFailure
}

/** What was right may be changed by what comes later, as the page does by itself too. */
const MOST_ROUNDS = 3

/** Fills in the form. It is as asked in the end, read from top to bottom, or this fails. */
export async function fillForm(studio: StudioPage, params: UploadParams) {
  const fields = fieldsOf(studio, params)
  for (let round = 0; round < MOST_ROUNDS; round++) {
    const wrong: Field[] = []
    for (const field of fields) if (!(await field.isRight())) wrong.push(field)
    if (wrong.length === 0) return
    for (const field of wrong) await fillIn(studio, field)
  }
  // Only a reading without faults returns, so of three rounds the repairs of the first two can
  // still lead to success.
  throw new TikTokError('TikTokPageChanged', "TikTok's page keeps changing what is filled in.")
}

async function fillIn(studio: StudioPage, { name, isRight, change, failure }: Field) {
  try {
    await studio.make(name, isRight, change)
  } catch (error) {
    // Only a page that doesn't take the value gets the field's own name for it. An expired sign-in
    // or an abort passes through unchanged.
    const isRefused = error instanceof TikTokError && error.name === 'TikTokPageChanged'
    throw failure && isRefused ? new TikTokError(failure, error.message) : error
  }
}

function fieldsOf(studio: StudioPage, { caption, settings }: UploadParams): Field[] {
  const { whoCanWatch, discloseContent, whenToPost } = settings
  const audience = AUDIENCE.names[whoCanWatch]
  return [
    {
      name: 'the caption',
      isRight: () => hasCaption(studio, caption),
      change: (tries) => writeCaption(studio, caption, tries),
    },
    {
      name: 'the audience',
      isRight: () => studio.has(AUDIENCE.field(audience)),
      async change() {
        await studio.press(AUDIENCE.field())
        const option = AUDIENCE.option(audience)
        // A list that offers followers but not everyone belongs to a private account. For another
        // audience this stays false, so an option that never comes ends the wait with
        // `TikTokPageChanged`.
        const isPrivate = async () =>
          whoCanWatch === 'everyone' && (await studio.has(AUDIENCE.option(AUDIENCE.followers)))
        await studio.until('audiences', async () => (await studio.has(option)) || isPrivate())
        if (!(await studio.has(option))) throw new TikTokError('TikTokAccountPrivate')
        await studio.press(option)
      },
    },
    switchField(studio, 'allowComment', settings.allowComment),
    switchField(studio, 'allowReuse', settings.allowReuse),
    switchField(studio, 'discloseContent', discloseContent),
    ...(discloseContent ? [switchField(studio, 'yourBrand', true)] : []),
    switchField(studio, 'aiGenerated', settings.aiGenerated),
    {
      name: 'the time',
      isRight: () => isAtTime(studio, whenToPost),
      change: () => setTime(studio, whenToPost),
      failure: 'TikTokScheduleNotApplied',
    },
  ]
}

function switchField(studio: StudioPage, name: keyof typeof SWITCHES, isWanted: boolean): Field {
  const part = SWITCHES[name]
  const matches = async (css: string) =>
    (await studio.find(part))?.element.evaluate((element, css) => element.matches(css), css)
  // `isOn` is undefined while the switch isn't on the page, which counts as wrong and leads to
  // `change`. A locked switch is accepted only when it is off.
  const isRight = async () => {
    const isOn = await matches(IS_ON)
    // TikTok allows less than asked for some videos, such as long ones.
    return isOn === isWanted || (isOn === false && (await matches(IS_LOCKED)) === true)
  }
  return {
    name,
    isRight,
    async change() {
      if (!(await studio.has(part))) await studio.press(MORE)
      await studio.until(name, () => studio.has(part))
      // Read again, because the switch may only now have come into view, and pressing one that is
      // already right would turn it over.
      if (!(await isRight())) await studio.press(part)
    },
  }
}

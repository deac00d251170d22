import { z } from 'zod'

export const text = z.string()
export const number = z.number()
export const flag = z.boolean()

/** A record that is passed on as it came; only its being a record is checked. */
export const record = <T extends object>() =>
  z.custom<T>((value) => typeof value === 'object' && value !== null && !Array.isArray(value))

/** A list that is passed on as it came; its entries are not looked at. */
export const list = <Entry>() => z.custom<Entry[]>(Array.isArray)

// What was stored or comes from afar may be damaged, and then no more than that is lost.

export const textOrNull = text.nullable().catch(null)

/** A field that may be missing; one that can't be used counts as missing. */
export const maybe = <Form extends z.ZodType>(form: Form) => form.optional().catch(undefined)

/** Entries that can't be used are left out. */
export const listOf = <Entry>(form: z.ZodType<Entry>) =>
  z.array(z.unknown()).transform((entries) =>
    entries.flatMap((entry) => {
      const { success, data } = form.safeParse(entry)
      return success ? [data] : []
    }),
  )

/** The same where each entry has a name. */
export const recordOf = <Entry>(form: z.ZodType<Entry>) =>
  z.record(text, form.or(z.undefined()).catch(undefined)).transform((entries) => {
    const isUsable = (named: [string, Entry | undefined]): named is [string, Entry] =>
      named[1] !== undefined
    return Object.fromEntries(Object.entries(entries).filter(isUsable))
  })

/**
 * What the user chooses in a tool, as it is kept with their project. Each field says with `catch` what
 * it is where none was chosen, or what is stored can't be used; `parse(null)` gives all of these.
 */
export function settings<Fields extends z.ZodRawShape>(fields: Fields) {
  const form = z.object(fields)
  return form.catch(() => form.parse({}))
}

/** A setting whose control has the same limits. */
export const numberWithin = ({ min, max }: Record<'min' | 'max', number>, usual: number) =>
  z.number().min(min).max(max).catch(usual)

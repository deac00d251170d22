import { z } from 'zod'

export const text = z.string()
export const number = z.number()
export const flag = z.boolean()

/** A record that is passed on as it came; only its being a record is checked. */
export const record = <T extends object>() =>
  z.custom<T>((value) => typeof value === 'object' && value !== null && !Array.isArray(value))

/** A list that is passed on as it came; its entries are not looked at. */
export const list = <Entry>() => z.custom<Entry[]>(Array.isArray)

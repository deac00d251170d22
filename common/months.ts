import { addMonths, format, parseISO } from 'date-fns'

/** A calendar month, such as "2026-09". As texts they sort in time order. */
export type MonthKey = string

/** The month in which something was, as the clock of this computer tells it. */
export const monthOf = (isoDate: string): MonthKey => format(parseISO(isoDate), 'yyyy-MM')

export const currentMonth = (): MonthKey => format(new Date(), 'yyyy-MM')

export const shiftMonth = (month: MonthKey, delta: number): MonthKey =>
  format(addMonths(parseISO(month), delta), 'yyyy-MM')

import { type ClassValue, clsx } from 'clsx'
import { twMerge } from 'tailwind-merge'

/** Joins class lists; of two that contradict each other, the later one wins. */
export const cn = (...classes: ClassValue[]): string => twMerge(clsx(classes))

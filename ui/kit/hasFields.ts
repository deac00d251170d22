/** Whether a value from outside has these fields, each of its type. */
export const hasFields = (value: unknown, types: Record<string, 'string' | 'number'>): boolean =>
  typeof value === 'object' &&
  value !== null &&
  Object.entries(types).every(([name, type]) => typeof Reflect.get(value, name) === type)

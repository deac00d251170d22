// Whoever follows a value hears of each new one. So what stays the same has to be the same object.

export function withChanges<Value extends object>(value: Value, changes: Partial<Value>): Value {
  const keys = Object.keys(changes) as (keyof Value)[]
  return keys.every((key) => value[key] === changes[key]) ? value : { ...value, ...changes }
}

export function changeEach<Item>(items: Item[], change: (item: Item) => Item): Item[] {
  const changed = items.map(change)
  return changed.every((item, index) => item === items[index]) ? items : changed
}

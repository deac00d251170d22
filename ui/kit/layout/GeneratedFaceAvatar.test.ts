import { expect, test } from 'vitest'
import { nameHash } from './GeneratedFaceAvatar'

// Any other number would give users another face than they had.
test.each([
  ['abc', 96354],
  ['?', 63],
  ['Nguyễn Thị Lan', 1259863114],
  ['🌸 Hoa', 728464122],
])('the hash of "%s" is %i', (name, hash) => expect(nameHash(name)).toBe(hash))

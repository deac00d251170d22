/*
 * Gives `exportedValue` an export with one value as bytes, one in quotes and one that is missing.
 */
import { expect, test } from 'vitest'
import { exportedValue } from './userFolders'

test('reads folders with any letters from what the Windows registry exports', () => {
  // The parser splits at CRLF and joins continued lines by it, hence the changed line ends.
  const exported = String.raw`Windows Registry Editor Version 5.00

[HKEY_CURRENT_USER\Folders]
"Personal"=hex(2):25,00,55,00,53,00,45,00,52,00,50,00,52,00,4f,00,46,00,49,00,\
  4c,00,45,00,25,00,5c,00,54,00,e0,00,69,00,20,00,6c,00,69,00,c7,1e,75,00,00,00
"Downloads"="D:\\Tải xuống"
`.replaceAll('\n', '\r\n')
  const names = ['Personal', 'Downloads', 'Music']
  expect(names.map((name) => exportedValue(exported, name))).toEqual([
    '%USERPROFILE%\\Tài liệu',
    'D:\\Tải xuống',
    undefined,
  ])
})

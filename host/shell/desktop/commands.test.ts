/*
 * Compares the commands that the desktop modules build with the exact arguments expected, on
 * nearly all counts without starting a program. Much the same dialogs go through each dialog
 * program, with dashes, quotes, shell characters and markup in their texts, so that each way of
 * quoting has to cope with them. Where a script gets its input as JSON, that is parsed and
 * compared instead of the script. Only the test that is limited to Windows runs a command, to see
 * which arguments arrive.
 */
import { execFileSync } from 'node:child_process'
import { homedir } from 'node:os'
import { expect, test } from 'vitest'
import type { DialogProgram } from './dialogs/DialogProgram'
import { kdialog } from './dialogs/kdialog'
import { osascript } from './dialogs/osascript'
import { windowsForms } from './dialogs/windowsForms'
import { zenity } from './dialogs/zenity'
import { keepAwakeCommands } from './keepAwake'
import { revealCommands } from './openInSystem'
import type { Command } from './programs'
import { appletCommands, desktopEntry, registryCommands } from './registerScheme'
import { trayCommands } from './tray'

const script = expect.any(String)

/** The data that a PowerShell command hands to its script. */
function powershellData({ program, args, env }: Command) {
  // The dialog's texts are expected in the environment, not among the arguments, where they would
  // need quoting.
  expect([program, ...args]).toEqual([
    ...['powershell.exe', '-NoProfile', '-NonInteractive', '-Sta', '-EncodedCommand', script],
  ])
  // Without the variable this parses an empty string, which throws and fails the test.
  return JSON.parse(env?.QUORVANE_DATA ?? '')
}

/**
 * zenity and Windows part a filter's name from its patterns with `|`, so the one in this name has
 * to go: "Video | phim" becomes "Video   phim", with three spaces. The extension `*` stands for
 * all files and turns into `*` on Linux but `*.*` on Windows.
 */
const filters = [
  { name: 'Video | phim', extensions: ['mp4', 'mov'] },
  { name: 'Mọi tệp', extensions: ['*'] },
]
/**
 * As an argument of its own, a title that starts with dashes would pass for an option; behind
 * `--title=` it can't.
 */
const files = { title: '--Chọn "tệp"', directory: false, multiple: true, filters }
/**
 * A shell would run `$(id)`; the expected arguments hold it unchanged.
 */
const folder = { title: 'Chọn', directory: true, multiple: false, startFolder: '/phim $(id)' }
const target = { title: 'Lưu', defaultPath: '/phim/a b.mp4', filters: filters.slice(0, 1) }
const question = {
  title: 'Thoát?',
  message: 'Thoát hẳn?',
  detail: '<b>Mọi</b> việc dừng',
  confirm: 'Thoát',
  cancel: 'Huỷ',
  cancelIsDefault: true,
}

/**
 * The expected lists below follow this order: files, folder, save.
 */
const commandsOf = (program: DialogProgram) => [
  program.open(files),
  program.open(folder),
  program.save(target),
]

test('zenity', () => {
  const args = [...commandsOf(zenity), zenity.ask?.(question)].map((command) => command?.args)
  // Linux patterns tell upper from lower case, so each extension comes in both. The slash added to
  // `/phim $(id)/` makes zenity open that folder instead of selecting it in its parent.
  expect(args).toEqual([
    [
      ...['--file-selection', '--title=--Chọn "tệp"', '--multiple', '--separator=//:'],
      '--file-filter=Video   phim | *.mp4 *.MP4 *.mov *.MOV',
      '--file-filter=Mọi tệp | *',
    ],
    [
      ...['--file-selection', '--title=Chọn', '--directory', '--separator=//:'],
      '--filename=/phim $(id)/',
    ],
    [
      ...['--file-selection', '--save', '--confirm-overwrite', '--title=Lưu'],
      '--filename=/phim/a b.mp4',
      '--file-filter=Video   phim | *.mp4 *.MP4 *.mov *.MOV',
    ],
    [
      ...['--question', '--no-markup', '--icon-name=dialog-warning', '--title=Thoát?'],
      '--text=Thoát hẳn?\n\n<b>Mọi</b> việc dừng',
      ...['--ok-label=Thoát', '--cancel-label=Huỷ', '--default-cancel'],
    ],
  ])
})

test('kdialog', () => {
  const video = 'Video   phim (*.mp4 *.MP4 *.mov *.MOV)'
  // The start folder is given by position, before the filter, so it can't be left out: `files` has
  // none and gets the home folder.
  expect(commandsOf(kdialog).map(({ args }) => args)).toEqual([
    [
      ...['--title=--Chọn "tệp"', '--multiple', '--separate-output'],
      ...['--getopenfilename', homedir(), `${video}\nMọi tệp (*)`],
    ],
    ['--title=Chọn', '--getexistingdirectory', '/phim $(id)'],
    ['--title=Lưu', '--getsavefilename', '/phim/a b.mp4', video],
  ])
})

test('osascript', () => {
  const commands = [...commandsOf(osascript), osascript.ask?.(question)]
  const data = commands.map((command) => {
    expect(command?.args).toEqual(['-l', 'JavaScript', '-e', script, script])
    return JSON.parse(command?.args[4] ?? '')
  })
  // No filters are handed over here; `createDialogs` completes a saved name with the first allowed
  // extension whichever program asked. The default path is split into `/phim` and `a b.mp4`, and
  // the default button is "Huỷ" because `cancelIsDefault` is true.
  expect(data).toEqual([
    {
      dialog: 'chooseFile',
      args: [{ withPrompt: '--Chọn "tệp"', multipleSelectionsAllowed: true }],
    },
    {
      dialog: 'chooseFolder',
      args: [{ withPrompt: 'Chọn', multipleSelectionsAllowed: false }],
      folder: '/phim $(id)',
    },
    {
      dialog: 'chooseFileName',
      args: [{ withPrompt: 'Lưu', defaultName: 'a b.mp4' }],
      folder: '/phim',
    },
    {
      dialog: 'displayAlert',
      args: [
        'Thoát hẳn?',
        {
          message: '<b>Mọi</b> việc dừng',
          as: 'warning',
          buttons: ['Huỷ', 'Thoát'],
          defaultButton: 'Huỷ',
          cancelButton: 'Huỷ',
        },
      ],
    },
  ])
})

test('Windows dialogs', () => {
  // With a Windows path, the split into `C:\phim` and `a b.mp4` has to work on the other platforms
  // that run this test too.
  const save = { ...target, defaultPath: 'C:\\phim\\a b.mp4' }
  const commands = [windowsForms.open(files), windowsForms.open(folder), windowsForms.save(save)]
  const ask = windowsForms.ask?.(question)
  expect(ask && powershellData(ask)).toEqual({
    title: 'Thoát?',
    text: 'Thoát hẳn?\n\n<b>Mọi</b> việc dừng',
    confirm: 'Thoát',
    cancel: 'Huỷ',
    cancelIsDefault: true,
  })
  expect(commands.map(powershellData)).toEqual([
    {
      dialog: 'OpenFileDialog',
      properties: {
        Title: '--Chọn "tệp"',
        Multiselect: true,
        Filter: 'Video   phim|*.mp4;*.mov|Mọi tệp|*.*',
      },
      result: 'FileNames',
    },
    {
      dialog: 'FolderBrowserDialog',
      properties: { Description: 'Chọn', SelectedPath: '/phim $(id)' },
      result: 'SelectedPath',
    },
    {
      dialog: 'SaveFileDialog',
      properties: {
        Title: 'Lưu',
        InitialDirectory: 'C:\\phim',
        FileName: 'a b.mp4',
        Filter: 'Video   phim|*.mp4;*.mov',
      },
      result: 'FileNames',
    },
  ])
})

// A comma parts the items of an array for `dbus-send`, so the one in the file name must arrive as
// `%2C`. For Explorer the quotes inside the path are dropped, or the name could end the quoted
// part and add a `/root` option. `cat` runs until its input ends, and the computer is kept awake
// for just as long.
test.each([
  [
    revealCommands.linux?.("/phim/tệp, 'a' #1.mp4"),
    [
      ...['dbus-send', '--session', '--print-reply', '--dest=org.freedesktop.FileManager1'],
      '/org/freedesktop/FileManager1',
      'org.freedesktop.FileManager1.ShowItems',
      expect.stringMatching(/^array:string:file:\/\/\/.*phim\/t%E1%BB%87p%2C%20'a'%20%231.mp4$/),
      'string:',
    ],
  ],
  [revealCommands.darwin?.('/phim/a, b.mp4'), ['open', '-R', '/phim/a, b.mp4']],
  [
    revealCommands.win32?.('C:\\phim\\a, b.mp4" /root,"C:\\'),
    ['explorer.exe', '/select,"C:\\phim\\a, b.mp4 /root,C:\\"'],
  ],
  [
    keepAwakeCommands.linux,
    [
      ...['systemd-inhibit', '--what=sleep', '--mode=block', '--who=Quorvane Tools'],
      ...['--why=Uploading', 'cat'],
    ],
  ],
  [keepAwakeCommands.darwin, ['caffeinate', '-i', 'cat']],
])('%j', (command, expected) => {
  expect(command && [command.program, ...command.args]).toEqual(expected)
})

test('Windows tray and registry', () => {
  const nothing = () => {}
  // The script gets labels only, the functions staying behind; `null` is a separator and becomes
  // `-`, which keeps the positions of the entries after it.
  const tray = {
    icon: 'C:\\a b\\icon.png',
    tooltip: 'Quorvane Tools',
    menu: [{ label: 'Mở', onClick: nothing }, null, { label: 'Thoát', onClick: nothing }],
    onClick: nothing,
  }
  const trayCommand = trayCommands.win32?.(tray)
  expect(trayCommand && powershellData(trayCommand)).toEqual({
    icon: 'C:\\a b\\icon.png',
    tooltip: 'Quorvane Tools',
    labels: ['Mở', '-', 'Thoát'],
  })

  const key = 'HKCU\\Software\\Classes\\quorvane-tools'
  // The last argument ends in a backslash. Before the closing quote it has to be doubled, as in
  // `"--user-data=D:\\"`; a single one would escape that quote and draw `"%1"` into the same
  // argument.
  const launch = ['C:\\a b\\node.exe', 'C:\\main.js', '--user-data=D:\\']
  const commands = registryCommands('quorvane-tools', launch)
  expect(commands.map(({ program, args }) => [program, ...args])).toEqual([
    ['reg.exe', 'add', key, '/ve', '/d', 'URL:Quorvane Tools', '/f'],
    ['reg.exe', 'add', key, '/v', 'URL Protocol', '/f'],
    [
      ...['reg.exe', 'add', `${key}\\shell\\open\\command`, '/ve'],
      ...['/d', '"C:\\a b\\node.exe" "C:\\main.js" "--user-data=D:\\\\" "%1"', '/f'],
    ],
  ])
})

test.runIf(process.platform === 'win32').each(['D:\\', 'C:\\Tài liệu của An\\phim'])(
  'the registered command brings a link to the application on %s',
  (folder) => {
    // Node takes the first `--` as the end of its own options and prints what follows, so the
    // second `--`, added below, is among the expected arguments.
    const print = [process.execPath, '-p', 'JSON.stringify(process.argv.slice(1))', '--']
    const commands = registryCommands('quorvane-tools', [...print, `--user-data=${folder}`, '--'])
    // The last command holds the command line, just before its closing `/f`. Putting the link for
    // `%1` is what Windows does when a link is opened.
    const commandLine = commands.at(-1)?.args.at(-2)?.replace('%1', 'quorvane-tools://drive')
    const [, program = '', rest = ''] = /^"(.+?)" (.+)$/.exec(commandLine ?? '') ?? []
    // Verbatim, so that Node doesn't quote the rest once more and hide a mistake in the registered
    // quoting.
    const options = { encoding: 'utf8', windowsVerbatimArguments: true } as const
    expect(JSON.parse(execFileSync(program, [rest], options))).toEqual([
      ...[`--user-data=${folder}`, '--'],
      'quorvane-tools://drive',
    ])
  },
)

test('the applet for links on a Mac hands them to the application', () => {
  const launch = ['/usr/bin/node', '/phim của "An\'s"/start.cjs', '--']
  // The applet is compiled first, as the `Info.plist` that a later command changes lies inside it.
  const [compile, ...rest] = appletCommands('/Links.app', 'quorvane-tools', launch)
  // Two layers of quoting: for the shell, the apostrophe in `An's` becomes `'\''`; then, inside an
  // AppleScript string, each backslash is doubled and each double quote gets one.
  const script = `'/usr/bin/node' '/phim của \\"An'\\\\''s\\"/start.cjs' '--' `
  // The link is known only when it is opened, so AppleScript quotes it then. The `&` at the end,
  // with the output sent away, lets the applet finish while the application runs on.
  expect(compile?.args).toContain(
    `do shell script "${script}" & quoted form of link & " >/dev/null 2>&1 &"`,
  )
  expect(rest.map(({ args }) => args.join(' '))).toContain(
    '-replace CFBundleURLTypes -json [{"CFBundleURLName":"Quorvane Tools",' +
      '"CFBundleURLSchemes":["quorvane-tools"]}] /Links.app/Contents/Info.plist',
  )
})

test('escapes the command line of a desktop entry', () => {
  // Here too there are two layers: a quoted argument needs a backslash before `$`, a backtick, a
  // quote or a backslash, and the entry's own format doubles each of these. So `$` becomes `\\$`
  // and one backslash becomes four. The path's `%u` turns into `%%u`, while the last `%u` is the
  // place of the link.
  const entry = desktopEntry('quorvane-tools', '/we ird $`"\\%u/links.sh')
  expect(entry.split('\n')).toContain(
    'Exec=/bin/sh "/we ird \\\\$\\\\`\\\\"\\\\\\\\%%u/links.sh" %u',
  )
})

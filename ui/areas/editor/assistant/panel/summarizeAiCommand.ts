/*
 * Turns a command of the assistant into one translated line for the user. Operations with a
 * telling detail have a function in a table that puts it into the text; the rest are looked up by
 * their bare name.
 */
import type { TFunction } from 'i18next'
import type { AiCommand, AiOperation } from '../commands/aiCommands'

/**
 * Tied to one operation, so that each function in the table sees the fields of its own command.
 */
type Summary<Op extends AiOperation> = (command: AiCommand<Op>, t: TFunction) => string

/** Of those that say more than their name. */
const SUMMARIES = {
  motion: ({ kind }, t) =>
    t('videoEditor.aiEdit.did.motion', { name: t(`videoEditor.aiEdit.named.motion.${kind}`) }),
  effect: ({ kind }, t) =>
    t('videoEditor.aiEdit.did.effect', { name: t(`videoEditor.aiEdit.named.effect.${kind}`) }),
  color: ({ preset }, t) =>
    t('videoEditor.aiEdit.did.color', { name: t(`videoEditor.aiEdit.named.color.${preset}`) }),
  transition: ({ kind }, t) =>
    t('videoEditor.aiEdit.did.transition', {
      name: t(`videoEditor.aiEdit.named.animation.${kind}`),
    }),
  exit: ({ kind }, t) =>
    t('videoEditor.aiEdit.did.exit', { name: t(`videoEditor.aiEdit.named.animation.${kind}`) }),
  addText: ({ content }, t) => t('videoEditor.aiEdit.did.addText', { content }),
  addShape: ({ kind }, t) =>
    t('videoEditor.aiEdit.did.addShape', { name: t(`videoEditor.aiEdit.named.shape.${kind}`) }),
  addEmoji: ({ emoji }, t) => t('videoEditor.aiEdit.did.addEmoji', { emoji }),
  speed: ({ rate }, t) => t('videoEditor.aiEdit.did.speed', { rate }),
  // The level is a factor and is told in percent: 0.5 becomes 50, and 0.333 becomes 33.
  volume: ({ level }, t) =>
    t('videoEditor.aiEdit.did.volume', { percent: Math.round(level * 100) }),
  mute: ({ on }, t) => t(`videoEditor.aiEdit.did.${on ? 'mute' : 'unmute'}`),
  reverse: ({ on }, t) => t(`videoEditor.aiEdit.did.${on ? 'reverse' : 'forwards'}`),
  fit: ({ mode }, t) => t(`videoEditor.aiEdit.did.${mode}`),
  layer: ({ to }, t) => t(`videoEditor.aiEdit.did.${to}`),
  // The names come in the order of this list, whatever the order in the command: duck and denoise
  // both on give denoise, then duck. With none of them on, the line says none rather than ending
  // in nothing.
  audioFx(command, t) {
    const on = (['denoise', 'enhance', 'duck'] as const).filter((name) => command[name])
    const names = on.length > 0 ? on : (['none'] as const)
    return t('videoEditor.aiEdit.did.audioFx', {
      names: names.map((name) => t(`videoEditor.aiEdit.named.sound.${name}`)).join(', '),
    })
  },
} satisfies { [Op in AiOperation]?: Summary<Op> }

/**
 * Narrows the type both ways: where it fails, op is an operation without a function, and needs a
 * text under did with its very name.
 */
const saysMore = (op: AiOperation): op is keyof typeof SUMMARIES => op in SUMMARIES

/** What a command has done, in one line. */
export function summarizeAiCommand(command: AiCommand, t: TFunction): string {
  const { op } = command
  if (!saysMore(op)) return t(`videoEditor.aiEdit.did.${op}`)
  // TypeScript can't see that the function found and the command belong to the same operation.
  // They do, as op was read from this command.
  return (SUMMARIES[op] as Summary<AiOperation>)(command, t)
}

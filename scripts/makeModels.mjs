// `node scripts/makeModels.mjs`: makes the small models in resources/ and the list of their digests.
// A published model with the same inputs and outputs can take the place of each.
import { createHash } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { apply, FLOAT, floats, INT32, INT64, input, model, slice } from './onnx.mjs'

/** @typedef {import('./onnx.mjs').Value} Value */

const resources = join(import.meta.dirname, '../resources')
const list = join(resources, 'publishedFiles.json')
/** Those of others stay as they are. @type {Record<string, { sha256: string, bytes: number }>} */
const published = JSON.parse(readFileSync(list, 'utf8'))

publish('/models/v1', { 'autoshot.onnx': shotBoundaries() })
publish('/models/stt-vi/v1', vietnameseSpeech())
publish('/models/stt-en/v1', englishSpeech())
writeFileSync(list, `${JSON.stringify(published, null, 2)}\n`)

function publish(/** @type {string} */ folder, /** @type {Record<string, Buffer>} */ files) {
  for (const [name, content] of Object.entries(files)) {
    const path = `${folder}/${name}`
    mkdirSync(dirname(join(resources, path)), { recursive: true })
    writeFileSync(join(resources, path), content)
    const sha256 = createHash('sha256').update(content).digest('hex')
    published[path] = { sha256, bytes: content.length }
  }
}

/**
 * Finds the first picture of each shot in a window of 100 tiny ones. Only the middle of the window is
 * ever asked for.
 */
function shotBoundaries() {
  const frames = input(FLOAT, [1, 3, 100, 27, 48])
  /** What tells each picture from the one so many before it. */
  const changes = (/** @type {number} */ apart) =>
    apply('Abs', [apply('Sub', [slice(frames, 2, apart, 100), slice(frames, 2, 0, 100 - apart)])])
  const average = (/** @type {Value} */ changed) =>
    apply('Reshape', [apply('ReduceMean', [changed], { axes: [1, 3, 4] }), [1, 1, -1]])

  // How much has changed for good: the least of what tells the pictures after each one from the one
  // before, and the next from all before. A flash is over too soon to count, while a cut may have a
  // picture that is a blend of both shots.
  const lasting = Array.from({ length: 5 }, (_, index) => {
    const apart = index + 2
    const changed = average(changes(apart))
    return [slice(changed, 2, 9, 89), slice(changed, 2, 11 - apart, 91 - apart)]
  })
  const line = apply('Min', lasting.flat()) // pictures 10 to 89

  // A cut is such a change that stands alone, where movement, fades and noise change every picture.
  const largest = apply('MaxPool', [line], { kernel_shape: [3] })
  const around = apply('Max', [slice(largest, 2, 11, 61), slice(largest, 2, 17, 67)])
  const alone = apply('Sub', [slice(line, 2, 15, 65), apply('Mul', [around, 1.2])])

  // It also changes most of the picture, where a title that appears changes a part of it by much.
  const spread = slice(average(apply('Min', [changes(1), 40])), 2, 24, 74)

  // Even odds where colours differ by 10 more of 255.
  const scores = apply('Mul', [apply('Sub', [apply('Min', [alone, spread]), 10]), 0.3])
  const padded = apply('Pad', [scores, [0, 0, 25, 0, 0, 25]])
  return model({ frames }, { one_hot: [apply('Reshape', [padded, [1, 100]]), [1, 100]] })
}

/**
 * What both recognisers hear, every 40 ms: whether a syllable starts, and how well each word fits.
 * They understand nothing. Their words are listed from dark to bright, as their vowels sound, and
 * the word fits best that sounds as bright as the syllable.
 * @param {Value} sound the logarithms of 80 mel energies every 10 ms, as [batch, energy, time]
 * @param {number} words
 */
function hear(sound, words) {
  const silence = -4 // a quiet room
  const strongest = apply('ReduceMax', [sound], { axes: [1] })
  const average = apply('AveragePool', [strongest], { kernel_shape: [4], strides: [4] })
  const loudness = apply('Max', [average, silence])
  const earlier = slice(apply('Pad', [loudness, [0, 0, 1, 0, 0, 0], silence]), 2, 0, -1)
  const rise = apply('Sub', [loudness, earlier])
  const steepest = apply('MaxPool', [rise], { kernel_shape: [5], pads: [2, 2] })
  const starts = apply('And', [apply('Equal', [rise, steepest]), apply('Greater', [rise, 0.8])])

  const high = apply('ReduceMean', [slice(sound, 1, 40, 80)], { axes: [1] })
  const low = apply('ReduceMean', [slice(sound, 1, 0, 40)], { axes: [1] })
  const brightness = apply('AveragePool', [apply('Sub', [high, low])], {
    kernel_shape: [16], // the syllable's first 160 ms
    strides: [4],
    pads: [0, 12],
  })
  const ofWords = Array.from({ length: words }, (_, i) => (7 * i) / (words - 1) - 3)
  const distance = apply('Abs', [apply('Sub', [brightness, floats([1, words, 1], ofWords)])])
  return { starts, fits: apply('Neg', [distance]) }
}

/** Makes the word that came last less likely to come again at once. */
function expectChange(/** @type {Value} */ lastToken, /** @type {number} */ tokens) {
  return apply('OneHot', [lastToken, [tokens], floats([2], [0, -1])])
}

/** A recogniser of the kind that icefall trains: at most one word at a time. */
function vietnameseSpeech() {
  const words = '▁mua ▁cho ▁có ▁và ▁là ▁nhà ▁này ▁đây ▁mình ▁đi ▁chỉ ▁xin'.split(' ')
  const tokens = ['<blk>', ...words]
  const size = tokens.length

  const x = input(FLOAT, ['batch', 'time', 80])
  const x_lens = input(INT64, ['batch'])
  const { starts, fits } = hear(apply('Transpose', [x], { perm: [0, 2, 1] }), words.length)
  const pause = apply('Where', [starts, -50, 50])
  const heard = apply('Concat', [pause, fits], { axis: 1 })

  const y = input(INT64, ['batch', 2])
  const expected = apply('Squeeze', [expectChange(slice(y, 1, 1, 2), size), [1]])

  const encoder_out = input(FLOAT, ['batch', size])
  const decoder_out = input(FLOAT, ['batch', size])
  return {
    'encoder.int8.onnx': model(
      { x, x_lens },
      {
        encoder_out: [apply('Transpose', [heard], { perm: [0, 2, 1] }), ['batch', 'frames', size]],
        encoder_out_lens: [apply('Div', [x_lens, [4]]), ['batch'], INT64],
      },
      { model_type: 'zipformer2' },
    ),
    'decoder.onnx': model(
      { y },
      { decoder_out: [expected, ['batch', size]] },
      { vocab_size: size, context_size: 2 },
    ),
    'joiner.int8.onnx': model(
      { encoder_out, decoder_out },
      { logit: [apply('Add', [encoder_out, decoder_out]), ['batch', size]] },
      { joiner_dim: size },
    ),
    'tokens.txt': tokenList(tokens),
  }
}

/** A recogniser of the kind that NeMo trains: it is asked for more words until it names a pause. */
function englishSpeech() {
  // The last one is a hiss, which ends the word before it.
  const words = '▁who ▁more ▁all ▁one ▁now ▁are ▁that ▁get ▁day ▁me ▁see s'.split(' ')
  const tokens = [...words, '<blk>']
  const size = tokens.length

  const audio_signal = input(FLOAT, ['batch', 80, 'time'])
  const length = input(INT64, ['batch'])
  // These energies are on another scale than those of the other recogniser.
  const { starts, fits } = hear(apply('Add', [audio_signal, 4.3]), words.length)

  // The encoder counts the syllables up to now, the decoder how often it was asked: once before the
  // first word and once after each. So the scores of a pause add up to 50 when all words are said,
  // and to -50 when one is due.
  const syllables = apply('CumSum', [apply('Cast', [starts], { to: FLOAT }), [2]])
  const pause = apply('Sub', [-50, apply('Mul', [syllables, 100])])

  const targets = input(INT32, ['batch', 1])
  const target_length = input(INT32, ['batch'])
  // Such a decoder has two states; one is enough to count.
  const state = input(FLOAT, [1, 'batch', 1])
  const unused = input(FLOAT, [1, 'batch', 1])
  const asked = apply('Add', [state, 1])
  const pauseOnly = floats([1, 1, size], [...words.map(() => 0), 100])
  const expected = apply('Add', [
    expectChange(apply('Cast', [targets], { to: INT64 }), size),
    apply('Mul', [apply('Transpose', [asked], { perm: [1, 0, 2] }), pauseOnly]),
  ])

  const encoder_outputs = input(FLOAT, ['batch', size, 1])
  const decoder_outputs = input(FLOAT, ['batch', size, 1])
  const sum = apply('Add', [encoder_outputs, decoder_outputs])
  return {
    'encoder.int8.onnx': model(
      { audio_signal, length },
      {
        outputs: [apply('Concat', [fits, pause], { axis: 1 }), ['batch', size, 'frames']],
        encoded_lengths: [apply('Div', [length, [4]]), ['batch'], INT64],
      },
      {
        vocab_size: words.length,
        subsampling_factor: 4,
        normalize_type: '',
        pred_rnn_layers: 1,
        pred_hidden: 1,
      },
    ),
    'decoder.int8.onnx': model(
      { targets, target_length, state, unused },
      {
        outputs: [apply('Transpose', [expected], { perm: [0, 2, 1] }), ['batch', size, 1]],
        prednet_lengths: [target_length, ['batch'], INT32],
        next_state: [asked, [1, 'batch', 1]],
        next_unused: [unused, [1, 'batch', 1]],
      },
    ),
    'joiner.int8.onnx': model(
      { encoder_outputs, decoder_outputs },
      { outputs: [apply('Reshape', [sum, [-1, 1, 1, size]]), ['batch', 1, 1, size]] },
    ),
    'tokens.txt': tokenList(tokens),
  }
}

function tokenList(/** @type {string[]} */ tokens) {
  return Buffer.from(tokens.map((token, i) => `${token} ${i}\n`).join(''))
}

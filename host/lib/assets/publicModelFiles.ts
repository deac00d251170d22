/*
 * Holds the table of the public models and turns a row of it into the entries to check and
 * download. The model files and the terms form separate lists, so that `lookForPublicModel` can
 * tell a missing model from terms not yet agreed to. Both get their maker's address behind those
 * that `modelFiles` gives, and `fetchIntact` asks in that order.
 */
import { basename } from 'node:path'
import type { PublicModel } from '../../../common/publicModels'
import { type AssetEntry, modelFiles } from './assetManifest'
import type { Model } from './assetsPath'

interface PublicModelFiles extends Model {
  /** Where its makers have the files, by their names. The release host is asked before them. */
  source: string
  /** The same files in a folder of an archive, for where the others refuse. */
  archive?: string
  /** What the user has to agree to before the first use. Their own copy says that they have. */
  terms?: { file: string; source: string }
}

const HUB = 'https://huggingface.co'
const ARCHIVES = 'https://github.com/k2-fsa/sherpa-onnx/releases/download'

/**
 * A file name here is both the name on disk and the end of the address at `source`, so it can't be
 * changed on one side alone. Each source names a fixed revision, for a file that changed there
 * would no longer match its digest.
 */
export const PUBLIC_MODEL_FILES: Record<PublicModel, PublicModelFiles> = {
  speechVi: {
    subdir: 'speech-vi',
    published: 'speech-vi/2025-04-20',
    files: [
      'encoder-epoch-12-avg-8.int8.onnx',
      'decoder-epoch-12-avg-8.onnx',
      'joiner-epoch-12-avg-8.int8.onnx',
      'tokens.txt',
    ],
    source: `${HUB}/csukuangfj/sherpa-onnx-zipformer-vi-int8-2025-04-20/resolve/b2745a435379992ad3f299635468db0c34918e1e`,
    archive: `${ARCHIVES}/asr-models/sherpa-onnx-zipformer-vi-int8-2025-04-20.tar.bz2`,
  },
  speechEn: {
    subdir: 'speech-en',
    published: 'speech-en/parakeet-110m',
    files: ['encoder.int8.onnx', 'decoder.int8.onnx', 'joiner.int8.onnx', 'tokens.txt'],
    source: `${HUB}/punitd/sherpa-onnx-nemo-parakeet_tdt_transducer_110m-en-36000-int8/resolve/66a4fa70643dc7ce25c9b38b2f87e1b35ddad33d`,
    archive: `${ARCHIVES}/asr-models/sherpa-onnx-nemo-parakeet_tdt_transducer_110m-en-36000-int8.tar.bz2`,
  },
  voices: {
    subdir: 'voices',
    published: 'voices/supertonic-3',
    files: [
      'duration_predictor.int8.onnx',
      'text_encoder.int8.onnx',
      'vector_estimator.int8.onnx',
      'vocoder.int8.onnx',
      'tts.json',
      'unicode_indexer.bin',
      'voice.bin',
    ],
    source: `${HUB}/csukuangfj2/sherpa-onnx-supertonic-3-tts-int8-2026-05-11/resolve/cca5a0e6c96e1d2c720986bf7e75fcc81dee3ae4`,
    archive: `${ARCHIVES}/tts-models/sherpa-onnx-supertonic-3-tts-int8-2026-05-11.tar.bz2`,
    terms: {
      file: 'LICENSE',
      source: `${HUB}/Supertone/supertonic-3/resolve/3cadd1ee6394adea1bd021217a0e650ede09a323`,
    },
  },
  softCuts: {
    subdir: 'soft-cuts',
    published: 'soft-cuts/transnet-v2',
    files: ['transnetv2.onnx'],
    source: `${HUB}/elya5/transnetv2/resolve/e1cfcb717af91e41ffb84b5fd851505682c576ee`,
  },
}

/**
 * For `tokens.txt` this appends `<source>/tokens.txt`; the entry passed in stays as it was.
 */
const publishedAt = (source: string) => (entry: AssetEntry) => ({
  ...entry,
  urls: [...entry.urls, `${source}/${basename(entry.rel)}`],
})

export const publicFiles = ({ source, ...model }: PublicModelFiles) =>
  modelFiles(model).map(publishedAt(source))

/**
 * Keeps the model's `subdir`, so the terms lie beside its files among the downloads, the only
 * place where they are looked for: a model that ships still waits for them. Without `terms` the
 * list is empty, and nothing has to be agreed to.
 */
export const termsFiles = ({ terms, ...model }: PublicModelFiles) =>
  terms ? modelFiles({ ...model, files: [terms.file] }).map(publishedAt(terms.source)) : []

import { z } from 'zod'

/** Models that others have published. Each comes only when the user asks for it. */
export const publicModel = z.enum(['speechVi', 'speechEn', 'voices', 'softCuts'])

export type PublicModel = z.infer<typeof publicModel>

export interface PublicModelState {
  /** Unusable is one that is whole and yet doesn't do here what it is for. */
  status: 'missing' | 'ready' | 'unusable'
  /** How much of it has to be downloaded. */
  bytes: number
}

export interface PublicModelProgress {
  model: PublicModel
  /** In bytes, as is `total`. */
  received: number
  total: number
}

interface Credit {
  name: string
  makers: string
  licence: string
  /** Where the licence can be read. */
  url: string
  /** It wants to be read before the first use. */
  mustBeRead?: boolean
}

/** To whom the user owes them. */
export const MODEL_CREDITS: Record<PublicModel, Credit> = {
  speechVi: {
    name: 'Zipformer (viet_iter3_pseudo_label)',
    makers: 'zzasdf',
    licence: 'Apache-2.0',
    url: 'https://www.apache.org/licenses/LICENSE-2.0',
  },
  speechEn: {
    name: 'Parakeet TDT-CTC 110M (converted, 8-bit)',
    makers: 'NVIDIA, Suno',
    licence: 'CC-BY-4.0',
    url: 'https://creativecommons.org/licenses/by/4.0/',
  },
  voices: {
    name: 'Supertonic 3',
    makers: 'Supertone',
    licence: 'OpenRAIL-M',
    url: 'https://huggingface.co/Supertone/supertonic-3/blob/3cadd1ee6394adea1bd021217a0e650ede09a323/LICENSE',
    mustBeRead: true,
  },
  softCuts: {
    name: 'TransNet V2',
    makers: '© 2020 Tomáš Souček',
    licence: 'MIT',
    url: 'https://opensource.org/license/mit',
  },
}

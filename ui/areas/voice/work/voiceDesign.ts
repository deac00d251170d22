/** What a voice can be like, and how the service calls it. */
export const DESIGN_OPTIONS = {
  gender: { male: 'Male', female: 'Female' },
  age: {
    child: 'Child',
    teenager: 'Teenager',
    youngAdult: 'Young Adult',
    middleAged: 'Middle-aged',
    elderly: 'Elderly',
  },
  pitch: {
    veryLow: 'Very Low Pitch',
    low: 'Low Pitch',
    moderate: 'Moderate Pitch',
    high: 'High Pitch',
    veryHigh: 'Very High Pitch',
  },
} as const

export type DesignAttribute = keyof typeof DESIGN_OPTIONS

/** An option of each attribute; empty where none is chosen. */
export type DesignSource = {
  [Attribute in DesignAttribute]: keyof (typeof DESIGN_OPTIONS)[Attribute] | ''
}

export const EMPTY_DESIGN_SOURCE: DesignSource = { gender: '', age: '', pitch: '' }

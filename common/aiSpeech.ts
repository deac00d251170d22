/**
 * In the tag `copyright` of sounds and videos in which a machine speaks with a voice that wants to be
 * declared: whoever posts them has to say so. The tag outlives other names, folders and projects.
 */
export const AI_SPEECH = 'Contains AI-generated speech'

/** Each format has names of its own for its tags, and the user's film may say more in this one. */
export const tellsOfAiSpeech = (tags: object = {}): boolean =>
  Object.values(tags).some((tag) => typeof tag === 'string' && tag.includes(AI_SPEECH))

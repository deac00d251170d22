/**
 * In the tag `copyright` of sounds and videos in which a machine speaks with a voice that wants to be
 * declared: whoever posts them has to say so. The tag outlives other names, folders and projects.
 */
export const AI_SPEECH = 'Contains AI-generated speech'

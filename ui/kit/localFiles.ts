// What the bridge knows without asking the host.

/** Empty for a file that was neither dropped nor picked. */
export const getPathForFile = (file: File): string => api.getPathForFile(file)

/** The address of a local file for `img`, `video`, `audio`, `fetch` and canvas, in this run only. */
export const mediaUrl = (path: string): string => api.mediaUrl(path)

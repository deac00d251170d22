// What the bridge knows without asking the host.

/** Empty for a file that was neither dropped nor picked. */
export const getPathForFile = (file: File): string => api.getPathForFile(file)

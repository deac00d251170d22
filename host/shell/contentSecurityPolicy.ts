/** Where pictures and videos of TikTok posts come from: the global, US and EU networks. */
const TIKTOK_MEDIA = [
  'https://*.tiktokcdn.com',
  'https://*.tiktokcdn-us.com',
  'https://*.tiktokcdn-eu.com',
]
const GOOGLE_PICTURES = 'https://*.googleusercontent.com'
const VOICE_FILES = 'https://*.r2.cloudflarestorage.com'

/** The folder with the videos of `ui/project/tutorial/`, when the application is built with one. */
const TUTORIAL_VIDEOS: string | undefined = import.meta.env.VITE_TUTORIAL_VIDEOS
const TUTORIALS = TUTORIAL_VIDEOS?.startsWith('http') ? [`${TUTORIAL_VIDEOS}/`] : []

/** `service` is where the online service answers. */
const directives = (service: string) => ({
  'default-src': ["'self'"],
  'script-src': ["'self'", "'unsafe-inline'"],
  'worker-src': ["'self'"],
  'style-src': ["'self'", "'unsafe-inline'"],
  'img-src': ["'self'", 'data:', 'blob:', 'media:', service, GOOGLE_PICTURES, ...TIKTOK_MEDIA],
  'media-src': ["'self'", 'blob:', 'media:', service, ...TUTORIALS, ...TIKTOK_MEDIA, VOICE_FILES],
  'connect-src': [
    "'self'",
    'blob:',
    'data:',
    'https:',
    'wss:',
    service,
    service.replace(/^http/, 'ws'),
  ],
  'font-src': ["'self'", 'data:'],
})

export const contentSecurityPolicy = (serviceAddress: string) =>
  Object.entries(directives(new URL(serviceAddress).origin))
    .map(([name, sources]) => `${name} ${sources.join(' ')}`)
    .join('; ')

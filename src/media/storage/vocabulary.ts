/** The words of the stores of people's media. Their indexes keep them. */

export const MediaType = { IMAGES: 'images', VIDEOS: 'videos', AUDIO: 'audio', FILES: 'files' } as const;
export type MediaType = (typeof MediaType)[keyof typeof MediaType];

export const MediaStage = {
  /** Just written: gone after a day in which nobody has read it. */
  TEMPORARY: 'temporary',
  /** Kept until the server has it. */
  CACHED: 'cached',
  /** The server has it. A copy may lie here, too. */
  REMOTE: 'remote',
} as const;
export type MediaStage = (typeof MediaStage)[keyof typeof MediaStage];

export const MediaSource = {
  CAMERA: 'camera',
  GALLERY: 'gallery',
  EDITOR: 'editor',
  MICROPHONE: 'microphone',
  UPLOAD: 'upload',
  DOWNLOAD: 'download',
  /** Found without a note of where it is from. */
  MIGRATION: 'migration',
  REMOTE: 'remote',
} as const;
export type MediaSource = (typeof MediaSource)[keyof typeof MediaSource];

const isOneOf =
  <Word extends string>(words: Readonly<Record<string, Word>>) =>
  (value: unknown): value is Word =>
    Object.values<unknown>(words).includes(value);

export const isMediaType = isOneOf(MediaType);
export const isMediaStage = isOneOf(MediaStage);
export const isMediaSource = isOneOf(MediaSource);

const FORMATS: Readonly<Record<MediaType, readonly string[]>> = {
  images: ['jpg', 'jpeg', 'png', 'webp'],
  videos: ['mp4', 'mov', 'avi'],
  audio: ['mp3', 'aac', 'wav', 'm4a'],
  files: ['pdf', 'txt', 'doc', 'json'],
};

export const getAllowedFormats = (type: string): readonly string[] => (isMediaType(type) ? FORMATS[type] : []);

export const getMediaTypeFromExtension = (extension: string): MediaType =>
  Object.values(MediaType).find((type) => FORMATS[type].includes(extension.toLowerCase())) ?? MediaType.FILES;

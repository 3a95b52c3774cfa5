/** Names of files and the MIME types that their extensions stand for. */

export const IMAGE_MIME_TYPES = {
  JPEG: 'image/jpeg',
  PNG: 'image/png',
  GIF: 'image/gif',
  WEBP: 'image/webp',
  HEIC: 'image/heic',
  HEIF: 'image/heif',
  BMP: 'image/bmp',
  SVG: 'image/svg+xml',
} as const;

export const VIDEO_MIME_TYPES = {
  MP4: 'video/mp4',
  MOV: 'video/quicktime',
  AVI: 'video/x-msvideo',
  WEBM: 'video/webm',
} as const;

export const AUDIO_MIME_TYPES = {
  MP3: 'audio/mpeg',
  AAC: 'audio/aac',
  WAV: 'audio/wav',
  M4A: 'audio/mp4',
  OGG: 'audio/ogg',
} as const;

export const DOCUMENT_MIME_TYPES = {
  PDF: 'application/pdf',
  TXT: 'text/plain',
  DOC: 'application/msword',
  DOCX: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  XLS: 'application/vnd.ms-excel',
  XLSX: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  PPT: 'application/vnd.ms-powerpoint',
  PPTX: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  JSON: 'application/json',
  XML: 'application/xml',
  CSV: 'text/csv',
} as const;

export const ARCHIVE_MIME_TYPES = {
  ZIP: 'application/zip',
  RAR: 'application/x-rar-compressed',
  SEVEN_Z: 'application/x-7z-compressed',
  TAR: 'application/x-tar',
  GZ: 'application/gzip',
} as const;

export const FALLBACK_MIME_TYPE = 'application/octet-stream';

const BY_EXTENSION: ReadonlyMap<string, string> = new Map(
  Object.entries({
    ...IMAGE_MIME_TYPES,
    ...VIDEO_MIME_TYPES,
    ...AUDIO_MIME_TYPES,
    ...DOCUMENT_MIME_TYPES,
    ...ARCHIVE_MIME_TYPES,
    JPG: IMAGE_MIME_TYPES.JPEG,
    '7Z': ARCHIVE_MIME_TYPES.SEVEN_Z,
  }),
);

/** With or without its dot. */
export const getMimeTypeFromExtension = (extension: string): string =>
  BY_EXTENSION.get(extension.replace(/^\./, '').toUpperCase()) ?? FALLBACK_MIME_TYPE;

/** The last part of a path or address, without query and fragment; all of it when there is no last part. */
export const extractFilenameFromUrl = (pathOrUrl = ''): string =>
  pathOrUrl
    .replace(/[?#].*$/s, '')
    .split('/')
    .at(-1) || pathOrUrl;

/** In lower case and without its dot; empty without one. */
export function getFileExtension(pathOrUrl = ''): string {
  const parts = extractFilenameFromUrl(pathOrUrl).split('.');
  return parts.length > 1 ? (parts.at(-1) ?? '').toLowerCase() : '';
}

/** Told by its extension, which the query of a link may follow. */
export const isVideoUrl = (url: string): boolean => /\.(?:mp4|mov|m3u8|webm)(?:\?|$)/i.test(url);

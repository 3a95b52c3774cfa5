/** What a file is, by its MIME type and its name. */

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

export const UPLOAD_IMAGE_TYPES: readonly string[] = Object.values(IMAGE_MIME_TYPES);
export const UPLOAD_VIDEO_TYPES: readonly string[] = Object.values(VIDEO_MIME_TYPES);
export const UPLOAD_AUDIO_TYPES: readonly string[] = Object.values(AUDIO_MIME_TYPES);
export const UPLOAD_DOCUMENT_TYPES: readonly string[] = Object.values(DOCUMENT_MIME_TYPES);
export const UPLOAD_ARCHIVE_TYPES: readonly string[] = Object.values(ARCHIVE_MIME_TYPES);

export const FALLBACK_MIME_TYPE = 'application/octet-stream';

const { SEVEN_Z, ...namedLikeTheirExtension } = {
  ...IMAGE_MIME_TYPES,
  ...VIDEO_MIME_TYPES,
  ...AUDIO_MIME_TYPES,
  ...DOCUMENT_MIME_TYPES,
  ...ARCHIVE_MIME_TYPES,
};
const TYPES_BY_EXTENSION: ReadonlyMap<string, string> = new Map([
  ...Object.entries(namedLikeTheirExtension).map(([name, type]) => [name.toLowerCase(), type] as const),
  ['jpg', IMAGE_MIME_TYPES.JPEG],
  ['7z', SEVEN_Z],
]);

/** With or without the leading dot, in any case. */
export const getMimeTypeFromExtension = (extension: string): string =>
  TYPES_BY_EXTENSION.get(extension.replace(/^\./, '').toLowerCase()) ?? FALLBACK_MIME_TYPE;

export const isImageFile = (mimeType: string): boolean => mimeType.startsWith('image/');
export const isVideoFile = (mimeType: string): boolean => mimeType.startsWith('video/');
export const isAudioFile = (mimeType: string): boolean => mimeType.startsWith('audio/');

/** The last segment of a path or an address; the whole text when that is empty. */
export function extractFilenameFromUrl(pathOrUrl?: string | null): string {
  const path = (pathOrUrl ?? '').replace(/[?#].*$/s, '');
  return path.slice(path.lastIndexOf('/') + 1) || (pathOrUrl ?? '');
}

/** In lower case, without the dot; empty for a name without one. */
export function getFileExtension(pathOrUrl?: string | null): string {
  const name = extractFilenameFromUrl(pathOrUrl);
  return name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';
}

export interface FileIcon {
  name: string;
  type: 'material';
}

interface FileKind {
  matches: (mimeType: string, extension: string) => boolean;
  label: string;
  icon: string;
}

const type = (label: string, icon: string, pattern: RegExp): FileKind => ({
  matches: (mimeType) => pattern.test(mimeType),
  label,
  icon,
});
const named = (label: string, icon: string, ...extensions: string[]): FileKind => ({
  matches: (_mimeType, extension) => extensions.includes(extension),
  label,
  icon,
});

/** The first that matches decides; what the type does not tell, the name may. */
const KINDS: readonly FileKind[] = [
  type('Image', 'image', /^image\//),
  type('Video', 'video_file', /^video\//),
  type('Audio', 'audio_file', /^audio\//),
  type('PDF Document', 'picture_as_pdf', /^application\/pdf$/),
  type('Spreadsheet', 'description', /spreadsheet|excel/),
  type('Presentation', 'description', /presentation|powerpoint/),
  type('Word Document', 'description', /word|document/),
  type('Text File', 'text_snippet', /^text\/plain$/),
  named('PDF Document', 'picture_as_pdf', 'pdf'),
  named('Word Document', 'description', 'doc', 'docx'),
  named('Spreadsheet', 'description', 'xls', 'xlsx'),
  named('Presentation', 'description', 'ppt', 'pptx'),
  named('Text File', 'text_snippet', 'txt'),
  named('Archive', 'folder_zip', 'zip', 'rar', '7z'),
  named('JSON File', 'file_json', 'json'),
  named('File', 'file_png', 'png'),
];

const kindOf = (mimeType: string, fileName?: string): Pick<FileKind, 'label' | 'icon'> =>
  KINDS.find(({ matches }) => matches(mimeType, getFileExtension(fileName))) ?? {
    label: 'File',
    icon: 'insert_drive_file',
  };

export const getFileTypeDescription = (mimeType: string, fileName?: string): string => kindOf(mimeType, fileName).label;

export const getFileTypeIcon = (mimeType: string, fileName?: string): FileIcon => ({
  name: kindOf(mimeType, fileName).icon,
  type: 'material',
});

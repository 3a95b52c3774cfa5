/** What kind of file something is: which kinds can be sent, and how the app names and draws each. */
import {
  ARCHIVE_MIME_TYPES,
  AUDIO_MIME_TYPES,
  DOCUMENT_MIME_TYPES,
  getFileExtension,
  IMAGE_MIME_TYPES,
  VIDEO_MIME_TYPES,
} from '@/core/files/fileTypes';

export const UPLOAD_IMAGE_TYPES: readonly string[] = Object.values(IMAGE_MIME_TYPES);
export const UPLOAD_VIDEO_TYPES: readonly string[] = Object.values(VIDEO_MIME_TYPES);
export const UPLOAD_AUDIO_TYPES: readonly string[] = Object.values(AUDIO_MIME_TYPES);
export const UPLOAD_DOCUMENT_TYPES: readonly string[] = Object.values(DOCUMENT_MIME_TYPES);
export const UPLOAD_ARCHIVE_TYPES: readonly string[] = Object.values(ARCHIVE_MIME_TYPES);

export const isImageFile = (mimeType: string): boolean => mimeType.startsWith('image/');
export const isVideoFile = (mimeType: string): boolean => mimeType.startsWith('video/');
export const isAudioFile = (mimeType: string): boolean => mimeType.startsWith('audio/');

interface FileIcon {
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

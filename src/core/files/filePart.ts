import type { HttpFilePart } from '@/platform/http/types';
import { extractFilenameFromUrl, getFileExtension, getMimeTypeFromExtension } from './fileTypes';

/** A picture on the phone as a part of a form; the server wants to know its kind. */
export function picturePartOf(path: string): HttpFilePart {
  const name = extractFilenameFromUrl(path);
  const type = getMimeTypeFromExtension(getFileExtension(name) || 'jpg');
  return { uri: path.startsWith('file://') ? path : `file://${path}`, name, type };
}

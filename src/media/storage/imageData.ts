import { logger } from '@/core/log/logger';
import { bytesToBase64 } from '@/core/util/base64url';

const log = logger('Media');

/** A picture's content as files are written: Base64, whether it comes so or as bytes. Nothing for anything else. */
export function prepareImageDataForWrite(data: unknown): string | undefined {
  if (typeof data === 'string') return data;
  const bytes = data instanceof ArrayBuffer ? new Uint8Array(data) : data;
  if (bytes instanceof Uint8Array) return bytesToBase64(bytes);
  log.warn(`Unsupported image data type: ${typeof data}`);
  return undefined;
}

/** Reads request bodies: JSON, plain or gzip-compressed, and multipart forms. */
import type { IncomingMessage } from 'node:http';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { UploadedFile } from '../call';
import { withoutOwnAddress } from './exchange';
import { ApiFailure } from './failure';

const inflate = promisify(gunzip);

interface Body {
  fields: PlainObject;
  files: UploadedFile[];
}

async function readBytes(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  const bytes = Buffer.concat(chunks);
  return request.headers['content-encoding'] === 'gzip' ? inflate(bytes) : bytes;
}

/** Works on one character a byte, so that binary parts pass unchanged. */
function readForm(bytes: Buffer, type: string): Body {
  const boundary = /boundary="?([^";]+)/.exec(type)?.[1] ?? '';
  const parts = bytes.toString('latin1').split(`--${boundary}`).slice(1, -1);
  const body: Body = { fields: {}, files: [] };
  for (const part of parts) {
    const headEnd = part.indexOf('\r\n\r\n');
    const head = Buffer.from(part.slice(0, headEnd), 'latin1').toString();
    const content = Buffer.from(part.slice(headEnd + 4, -2), 'latin1');
    const name = /[; ]name="([^"]*)"/.exec(head)?.[1] ?? '';
    const fileName = /filename="([^"]*)"/.exec(head)?.[1];
    if (fileName === undefined) body.fields[name] = content.toString();
    else body.files.push({ name: fileName, type: /content-type: *([^\r;]+)/i.exec(head)?.[1] ?? '', content });
  }
  return body;
}

export async function readBody(request: IncomingMessage): Promise<Body> {
  try {
    const bytes = await readBytes(request);
    const type = request.headers['content-type'] ?? '';
    if (type.startsWith('multipart/')) return readForm(bytes, type);
    // What curl is told to send it calls a form, also when it is none.
    const isForm = type.startsWith('application/x-www-form-urlencoded') && !bytes.toString().startsWith('{');
    if (isForm) return { fields: Object.fromEntries(new URLSearchParams(bytes.toString())), files: [] };
    const value: unknown = bytes.length ? JSON.parse(withoutOwnAddress(bytes.toString(), request)) : {};
    return { fields: isObject(value) ? value : { body: value }, files: [] };
  } catch {
    throw new ApiFailure(400, 'request_invalid', 'The body cannot be read');
  }
}

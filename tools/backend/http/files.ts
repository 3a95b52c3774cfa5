/** What is fetched by a link and without signing: pictures of the world, uploads, message pages. */
import { existsSync, readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import type { Records } from '../records';
import { messagePage } from '../world/messages';
import { withOwnAddress } from './exchange';

const IMAGES = join(__dirname, '../world/images');

interface File {
  type: string;
  content: Buffer | string;
}

function find(path: string, records: Records): File | null {
  const [folder, name = '', part = ''] = path.slice(1).split('/');
  if (folder === 'images' && /^[\w-]+\.webp$/.test(name)) {
    const file = join(IMAGES, name);
    return existsSync(file) ? { type: 'image/webp', content: readFileSync(file) } : null;
  }
  if (folder === 'uploads') {
    const upload = records.find('image', name)?.row;
    if (!upload?.content || upload.deletedAt) return null;
    return { type: String(upload.type), content: Buffer.from(String(upload.content), 'base64') };
  }
  const page = folder === 'pages' ? messagePage(name, part.replace(/\.html$/, '')) : null;
  return page === null ? null : { type: 'text/html; charset=utf-8', content: page };
}

/** Sends the file at the path, and says whether there was one. */
export function sendFile(path: string, records: Records, request: IncomingMessage, response: ServerResponse): boolean {
  const file = request.method === 'GET' ? find(path, records) : null;
  if (!file) return false;
  response.writeHead(200, { 'Content-Type': file.type, 'Cache-Control': 'max-age=3600' });
  response.end(typeof file.content === 'string' ? withOwnAddress(file.content, request) : file.content);
  return true;
}

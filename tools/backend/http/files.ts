/** What is fetched by a link and without signing: pictures of the world, uploads, message pages. */
import { existsSync, readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import type { Peer } from '../call';
import { findParcelShops } from '../map/parcelShops';
import { drawTile } from '../map/tile';
import { appletPage } from '../web/applets';
import { withFont } from '../web/webPage';
import { messagePage } from '../world/messages';
import { receiptPage } from '../world/receipts';
import { legalPage, termsPage } from '../world/terms';
import { withOwnAddress } from './exchange';
import { ApiFailure } from './failure';
import { Dropped, type Fault, type Faults, meet } from './faults';
import { drawPhoto } from './photos';

const IMAGES = join(__dirname, '../world/images');
const WEB = join(__dirname, '../web/shared');
/** What the pages of several brands load. */
const SHARED: Readonly<Record<string, string>> = {
  'base.css': 'text/css',
  'counter.css': 'text/css',
  'counter.js': 'text/javascript',
  'orvik.js': 'text/javascript',
};

interface File {
  type: string;
  content: Buffer | string;
}

const page = (content: string | null): File | null =>
  content === null ? null : { type: 'text/html; charset=utf-8', content };

type Folder = (path: readonly string[], peer: Peer, url: URL) => File | null;

/** What lies below the first part of the path. */
const FOLDERS: Readonly<Record<string, Folder>> = {
  images([name = '']) {
    const file = join(IMAGES, name);
    const type = { webp: 'image/webp', webm: 'video/webm' }[/^[\w-]+\.(webp|webm)$/.exec(name)?.[1] ?? ''];
    return type && existsSync(file) ? { type, content: readFileSync(file) } : null;
  },
  uploads([id = ''], { records }) {
    const upload = records.find('image', id)?.row;
    if (!upload?.content || upload.deletedAt) return null;
    return { type: String(upload.type), content: Buffer.from(String(upload.content), 'base64') };
  },
  photos([id = '', version = ''], { records, links }, url) {
    if (links.open(url.searchParams.get('X-Amz-Signature') ?? '') !== url.pathname)
      throw new ApiFailure(403, 'request_forbidden', 'The link has lapsed');
    const photo = records.find('photo', id)?.row;
    return photo?.content && !photo.deletedAt ? drawPhoto(photo, version) : null;
  },
  pages: ([id = '', part = ''], { records }) =>
    page(messagePage(id, part.replace(/\.html$/, '')) ?? receiptPage(records, id, part.replace(/\.html$/, ''))),
  shared([name = '']) {
    const type = Object.hasOwn(SHARED, name) ? SHARED[name] : undefined;
    return type ? { type, content: withFont(readFileSync(join(WEB, name), 'utf8')) } : null;
  },
  applets: ([key = '', version = ''], { records }) => page(appletPage(records, key, version)),
  tiles([look, zoom = '', column = '', row = '']) {
    const numbers = [zoom, column, row.replace('.svg', '')].map(Number);
    const [z = 0, x = 0, y = 0] = numbers;
    if ((look !== 'light' && look !== 'dark') || !numbers.every(Number.isInteger) || z < 0 || z > 20) return null;
    return { type: 'image/svg+xml', content: drawTile(z, x, y, look) };
  },
  'parcel-shops': (_, { records }, { searchParams }) => ({
    type: 'application/json',
    content: findParcelShops(records, searchParams),
  }),
  legal: ([name = '']) => page(legalPage(name)),
  terms: ([brand = '']) => page(termsPage(brand.replace(/\.html$/, ''))),
};

/** A download that breaks off has begun: half of the file arrives. */
function breakOff(content: Buffer, response: ServerResponse): Promise<never> {
  return new Promise((_, reject) => {
    response.write(content.subarray(0, Math.ceil(content.length / 2)), () => reject(new Dropped()));
  });
}

async function send(
  file: File,
  met: readonly Fault[],
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const content = Buffer.from(typeof file.content === 'string' ? withOwnAddress(file.content, request) : file.content);
  const headers = { 'Content-Type': file.type, 'Content-Length': content.length, 'Cache-Control': 'max-age=3600' };
  response.writeHead(200, headers);
  if (met.some((fault) => fault.kind === 'drop')) await breakOff(content, response);
  response.end(content);
}

/** Sends the file at the address, and says whether there was one. Faults know it as "File" and its path. */
export async function sendFile(
  url: URL,
  peer: Peer,
  faults: Faults,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  const [folder = '', ...path] = url.pathname.slice(1).split('/');
  const find = request.method === 'GET' && Object.hasOwn(FOLDERS, folder) ? FOLDERS[folder] : undefined;
  const file = find?.(path, peer, url);
  if (!file) return false;
  const met = faults.take(`File${url.pathname}`);
  await meet(met, response);
  await send(file, met, request, response);
  return true;
}

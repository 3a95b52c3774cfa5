/** Serves the exported browser bundle as a web host would. */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import { BUNDLES, ROOT } from '../../tools/run';

const FOLDER = join(ROOT, BUNDLES);

/** A browser keeps these, together with what it has compiled of them. */
const NAMED_BY_CONTENT = /[.-][0-9a-f]{32}\.\w+$/;
const FOR_EVER = 'public, max-age=31536000, immutable';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};

/** Has browsers compile a whole script at once, which they keep for the next start. */
const COMPILE_ALL = '//# allFunctionsCalledOnLoad';

async function read(file: string, isForOnce: boolean): Promise<Buffer> {
  const content = await readFile(join(FOLDER, file));
  const isHinted = isForOnce && content.subarray(0, COMPILE_ALL.length).equals(Buffer.from(COMPILE_ALL));
  return isHinted ? content.subarray(COMPILE_ALL.length) : content;
}

export interface Site {
  url: string;
  close: () => Promise<void>;
}

/** `isForOnce` serves browsers that are new each time, and are quicker without what pays at the next start. */
export async function serveSite({ isForOnce = false } = {}): Promise<Site> {
  const server = createServer(async (request, response) => {
    try {
      const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://site').pathname));
      // The app draws every address itself, so only names of files are looked up.
      const file = extname(path) ? path : '/index.html';
      const content = await read(file, isForOnce);
      const type = { 'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream' };
      response.writeHead(200, NAMED_BY_CONTENT.test(file) ? { ...type, 'Cache-Control': FOR_EVER } : type).end(content);
    } catch {
      response.writeHead(404).end();
    }
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

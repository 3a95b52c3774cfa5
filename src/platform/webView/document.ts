/**
 * Makes a page ready for the browser's stand-in of a web view: a frame that may run scripts, but
 * has no address and nothing in common with the app. What a phone's web view does from outside, a
 * script of ours does from within: it carries messages, scrolling and links, runs what the app
 * sends, and plays the storage that such a frame lacks.
 */
import { files } from '../files/index.web';
import { connectScript } from './connectScript';

const escapeScript = (code: string): string => code.replace(/<\/(script)/gi, '<\\/$1');

const TYPES: Readonly<Record<string, string>> = {
  css: 'text/css',
  js: 'text/javascript',
  svg: 'image/svg+xml',
  png: 'image/png',
  jpg: 'image/jpeg',
  webp: 'image/webp',
  json: 'application/json',
  woff2: 'font/woff2',
};

/** A file beside the page, as text that needs no address. */
async function asData(path: string): Promise<string | null> {
  try {
    const type = TYPES[path.slice(path.lastIndexOf('.') + 1)] ?? 'application/octet-stream';
    return `data:${type};base64,${await files.read(path, 'base64')}`;
  } catch {
    return null;
  }
}

/** The page of a file, with the files that it names put into it. */
export async function readFilePage(uri: string): Promise<string> {
  const text = await files.read(uri, 'utf8');
  const named = new Set(
    [...text.matchAll(/\b(?:src|href)=["']([^"'#:]+|file:[^"']+)["']/g)].map(([, name = '']) => name),
  );
  const contents = await Promise.all(
    [...named].map(async (name) => [name, await asData(new URL(name, uri).pathname)] as const),
  );
  return contents.reduce(
    (page, [name, data]) =>
      data ? page.replaceAll(`"${name}"`, `"${data}"`).replaceAll(`'${name}'`, `'${data}'`) : page,
    text,
  );
}

interface Preparation {
  readonly key: string;
  readonly stored: Readonly<Record<string, string>>;
  readonly script?: string;
}

/** A phone's web view draws none that take room. The page's own styles come later and may have others. */
const NO_BARS = '<style>html { scrollbar-width: none; }</style>';

export function preparePage(text: string, uri: string, { key, stored, script = '' }: Preparation): string {
  const base = uri.startsWith('http') ? `<base href="${uri.replace(/"/g, '%22')}">` : '';
  const head = `${base}${NO_BARS}<script>${connectScript(key, stored)}</script><script>${escapeScript(script)}</script>`;
  const at = /<head[^>]*>/i.exec(text);
  if (!at) return head + text;
  const end = at.index + at[0].length;
  return text.slice(0, end) + head + text.slice(end);
}

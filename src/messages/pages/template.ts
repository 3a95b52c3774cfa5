/**
 * Fills the page of a message. Brands write `<%= path %>` and `<%- path %>` for a value of the page's constants,
 * the second one for values that are HTML themselves. Nothing in a page is run here: a tag that holds more than a
 * path comes out empty, and conditions go while what stands between them stays.
 */

import { escapeHtml } from '@/core/util/escapeHtml';
import { getValue, type PlainObject } from '@/core/util/objects';
import { escapeRegExp } from '@/core/util/text';
import { inScript } from '@/platform/webView/connectScript';

export interface PageConstants extends PlainObject {
  readonly DEVICE: PlainObject;
  readonly LANGUAGE: string;
  readonly PAGE_SCALE: number;
  readonly DATA: { readonly personalize?: PlainObject; readonly localStates?: PlainObject };
}

/** The two expressions that old pages compute with. */
const SCALED = /<%-\s*Math\.floor\(10\s*\*\s*PAGE_SCALE\s*\*\s*100\)\s*\/\s*100\s*%>/g;
const OWN_LANGUAGE =
  /<%-\s*\(constants\.CONTENT\s*\?\s*constants\.CONTENT\.language\s*:\s*constants\.LANGUAGE\)\s*\|\|\s*constants\.LANGUAGE\s*\|\|\s*'en'\s*%>/g;
/** With a limit to each, a page of tags that never end is read in no time, too. */
const CODE = /<%(?![=-])[\s\S]{0,5000}?%>/g;
const VALUE = /<%([=-])(.{1,500}?)%>/g;
const RAW = /\{\{\{(.{1,500}?)\}\}\}/g;
const ESCAPED = /\{\{(.{1,500}?)\}\}/g;

function textOf(value: unknown): string {
  if (value === undefined) return '';
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value);
}

/** Missing values come out empty. */
function fillTemplate(template: string, context: PlainObject): string {
  const valueAt = (path: string): string => textOf(getValue(context, path.trim()));
  return template
    .replace(VALUE, (_tag, kind: string, path: string) => (kind === '-' ? `{{{${path}}}}` : `{{${path}}}`))
    .replace(RAW, (_tag, path: string) => valueAt(path))
    .replace(ESCAPED, (_tag, path: string) => escapeHtml(valueAt(path)));
}

const HEAD_END = '</head>';
const VIEWPORT =
  '<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no, viewport-fit=cover">';
const RESET =
  '<style>html,body{margin:0;padding:0;width:100%;height:100%;box-sizing:border-box}*,*::before,*::after{box-sizing:border-box}</style>';
const HANDED_OVER = [
  'DEVICE',
  'PATH',
  'LANGUAGE',
  'COUNTRY',
  'PERSON',
  'WIDGET',
  'THEME',
  'I18N',
  'CONTENT',
  'CARD',
  'CARDMASTER',
];

function runtimeOf({ DATA, ...constants }: PageConstants): string {
  const handed = Object.fromEntries(HANDED_OVER.flatMap((name) => (constants[name] ? [[name, constants[name]]] : [])));
  const data = { ...DATA.personalize, ...DATA.localStates };
  return `\n<script>window.$const=${inScript(handed)};window.$data=${inScript(data)};</script>\n`;
}

/** The page as a web view shows it. Where `base` is given, its files are looked for there. */
export function renderPage(page: string, constants: PageConstants, base?: string): string {
  const { LANGUAGE, PAGE_SCALE, DEVICE } = constants;
  const language = getValue(constants, 'CONTENT.language');
  const prepared = page
    .replace(SCALED, String(Math.floor(10 * PAGE_SCALE * 100) / 100))
    .replace(OWN_LANGUAGE, () => String(language || LANGUAGE || 'en'))
    .replace(CODE, '');
  const filled = fillTemplate(prepared, { ...constants, ...DEVICE, constants });
  const at = filled.indexOf(HEAD_END);
  if (at < 0) return filled;
  // After the tags: the person's own data may hold braces, too.
  const head = `${filled.includes('viewport') ? '' : VIEWPORT}${RESET}${runtimeOf(constants)}`;
  const rebased = base
    ? filled.slice(0, at).replace(/<head[^>]*>/i, (tag) => `${tag}<base href="${escapeHtml(base)}">`)
    : filled.slice(0, at);
  return rebased + head + filled.slice(at);
}

/** Puts the files' addresses in place of the folders by which the page names them, as far as it names files at all. */
export function placeFiles(page: string, folders: readonly string[], addresses: ReadonlyMap<string, string>): string {
  if (addresses.size === 0) return page;
  // Longer names first, and none within another: "app.js" begins "app.js.map", too.
  const names = [...addresses.keys()].sort((one, other) => other.length - one.length).map(escapeRegExp);
  const named = new RegExp(`(?:${folders.map(escapeRegExp).join('|')})(${names.join('|')})(?![\\w-]|\\.\\w)`, 'g');
  return page.replace(named, (path, name: string) => addresses.get(name) ?? path);
}

/** The pages that brands ship, with what is known of the visitor filled in. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

const ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

const escaped = (text: string): string => text.replace(/[&<>"']/g, (character) => ENTITIES[character] ?? character);

const read = (name: string): Buffer => readFileSync(join(__dirname, name));

/** Phones keep pages and show them without a network: the font goes with whatever names it. */
export const withFont = (text: string): string =>
  text.replace('text.woff2', () => `data:font/woff2;base64,${read('shared/text.woff2').toString('base64')}`);

/** "{{name}}" in the page's text takes the value of that name, or nothing. */
export const webPage = (name: string, values: Readonly<Record<string, unknown>> = {}): string =>
  withFont(read(`${name}.html`).toString()).replace(/\{\{(\w+)\}\}/g, (_, key: string) =>
    escaped(String(values[key] ?? '')),
  );

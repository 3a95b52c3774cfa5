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

/** "{{name}}" in the page's text takes the value of that name, or nothing. */
export const webPage = (name: string, values: Readonly<Record<string, unknown>> = {}): string =>
  readFileSync(join(__dirname, `${name}.html`), 'utf8').replace(/\{\{(\w+)\}\}/g, (_, key: string) =>
    escaped(String(values[key] ?? '')),
  );

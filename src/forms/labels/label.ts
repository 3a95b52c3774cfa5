/**
 * The texts of a form. A form definition names them as labels: plain text, or a reference into
 * the language tables, "i18n:form.name", that may carry parameters like an address does:
 * "i18n:bag.itemLeft?count=3". A parameter may be a label itself. Older definitions write a
 * reference without parameters as $.L('form.name').
 */
export type ParsedLabel =
  | { readonly type: 'empty' }
  | { readonly type: 'text'; readonly text: string }
  | { readonly type: 'i18n'; readonly key: string; readonly params?: LabelParams };

type LabelParams = Readonly<Record<string, string | ParsedLabel>>;

const REFERENCE = 'i18n:';
const SHORT_REFERENCE = /^\$\.L\('([A-Za-z.]+)'\)$/;

export function parseLabel(label: unknown): ParsedLabel {
  if (typeof label !== 'string') return { type: 'empty' };
  const [, shortKey] = SHORT_REFERENCE.exec(label) ?? [];
  if (shortKey) return { type: 'i18n', key: shortKey };
  if (!label.startsWith(REFERENCE)) return { type: 'text', text: label };

  const [key, query] = label.slice(REFERENCE.length).split('?');
  if (!key) return { type: 'empty' };
  if (!query) return { type: 'i18n', key };
  const params = [...new URLSearchParams(query)].map(([name, value]): [string, string | ParsedLabel] => [
    name,
    value.startsWith(REFERENCE) ? parseLabel(value) : value,
  ]);
  return { type: 'i18n', key, params: Object.fromEntries(params) };
}

export function translateParams(
  params: LabelParams | undefined,
  translate: (label: ParsedLabel) => string,
): Record<string, string> | undefined {
  if (!params) return undefined;
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [name, typeof value === 'string' ? value : translate(value)]),
  );
}

/** A label with links, "I agree to the {{policy}}", in parts: placeholders without a link stay text. */
type LabelSegment = { readonly text: string } | { readonly key: string };

const PLACEHOLDER = /(\{\{[^{}]+\}\})/;

export function parseTemplate(template: string, keys: ReadonlySet<string>): readonly LabelSegment[] {
  return template
    .split(PLACEHOLDER)
    .filter(Boolean)
    .map((text) => {
      const key = PLACEHOLDER.test(text) ? text.slice(2, -2).trim() : '';
      return keys.has(key) ? { key } : { text };
    });
}

import type { PageScroll } from './types';

const isLength = (value: unknown): value is number => typeof value === 'number' && value >= 0;

/** What a page says of its size. Its words are a stranger's: anything else than three lengths counts as nothing. */
export function readScroll(value: unknown): PageScroll | null {
  if (typeof value !== 'object' || value === null) return null;
  const { offset = 0, contentHeight, viewHeight } = value as Partial<Record<keyof PageScroll, unknown>>;
  if (!isLength(contentHeight) || !isLength(viewHeight)) return null;
  return { offset: typeof offset === 'number' ? offset : 0, contentHeight, viewHeight };
}

export function parseScroll(text: string): PageScroll | null {
  try {
    return readScroll(JSON.parse(text));
  } catch {
    return null;
  }
}

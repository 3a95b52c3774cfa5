import { formatBytes } from './formatBytes';
import { extractTitleFromData, safeGetKeys, safeGetProperty, splitMatches, toJsonText } from './json';

it.each([
  { data: { name: 'A', id: 7 }, title: 'A' },
  { data: { id: 7 }, title: '7' },
  { data: { name: 'x'.repeat(60) }, title: `${'x'.repeat(47)}...` },
  { data: { other: 1 }, title: 'Data' },
  { data: null, title: 'Data' },
  {
    data: { object: 'card', action: 'view', occurredAt: new Date(2025, 1, 3, 14, 5, 9) },
    title: '[card.view] 2:05:09 pm 3-2-25',
  },
])('calls $data "$title"', ({ data, title }) => expect(extractTitleFromData(data)).toBe(title));

it('reads what can be read of a value that has no JSON', () => {
  const value: Record<string, unknown> = { good: 1 };
  value.self = value;
  Object.defineProperty(value, 'bad', {
    get: () => {
      throw new Error('gone');
    },
  });
  expect(safeGetKeys(value)).toEqual(['good', 'self', 'bad']);
  expect(safeGetProperty(value, 'self')).toBe(value);
  expect(safeGetProperty(value, 'bad')).toBe("[Error: Cannot access property 'bad']");
  expect(() => toJsonText(value)).toThrow();
  expect(toJsonText(undefined)).toBe('');
});

it.each([
  { term: 'AB', pieces: ['c', 'ab', '', 'Ab', 'd'] },
  { term: ' ', pieces: ['cabAbd'] },
])('marks "$term"', ({ term, pieces }) => expect(splitMatches('cabAbd', term)).toEqual(pieces));

it.each([
  { bytes: 0, digits: 1, text: '0 B' },
  { bytes: 1023, digits: 1, text: '1023.0 B' },
  { bytes: 1280, digits: 1, text: '1.3 KB' },
  { bytes: 1536, digits: 2, text: '1.50 KB' },
  { bytes: 1024 ** 2 - 1, digits: 1, text: '1024.0 KB' },
  { bytes: 1024 ** 3, digits: 1, text: '1.0 GB' },
])('writes $bytes bytes as "$text"', ({ bytes, digits, text }) => expect(formatBytes(bytes, digits)).toBe(text));

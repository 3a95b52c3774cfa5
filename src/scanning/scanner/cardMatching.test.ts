import { extractCardNumber, matchCardMasters, matchSimpleCardMasters } from './cardMatching';

it.each([
  { text: 'https://umaroku.example/m/12345678', patterns: [{ regex: '/m/(\\d+)' }], number: '12345678' },
  { text: 'UMA-12345678', patterns: [{ regex: /UMA-\d+/g, prefix: 'UMA-?', length: 6 }], number: '123456' },
  { text: '12345678', patterns: [{ regex: '(' }, { regex: '^9' }, { regex: '\\d{8}' }], number: '12345678' },
  { text: '12345678', patterns: [{ regex: '^9' }], number: null },
  { text: '12345678', patterns: undefined, number: null },
])('picks $number out of $text', ({ text, patterns, number }) => {
  expect(extractCardNumber(text, patterns)).toBe(number);
  // A pattern that looks everywhere keeps no place from the last time.
  expect(extractCardNumber(text, patterns)).toBe(number);
});

it('finds the brands whose numbers fit, those that take the whole code first', () => {
  const eight = [{ regex: '^\\d{8}$' }];
  const masters = [
    { id: 'part', barcodePatterns: [{ regex: '^\\d{8}' }], numberPatterns: eight },
    { id: 'whole', barcodePatterns: [{ regex: '\\d+' }], numberPatterns: [{ regex: '^\\d{10}$' }] },
    { id: 'other number', barcodePatterns: [{ regex: '\\d+' }], numberPatterns: eight },
    { id: 'any number', barcodePatterns: [{ regex: '\\d+' }] },
  ];
  expect(matchCardMasters('1234567890', masters)).toEqual([
    { id: 'whole', score: 1 },
    { id: 'part', score: 2 },
  ]);
  expect(matchSimpleCardMasters('12', [{ patterns: [{ regex: '3' }] }, { patterns: [{ regex: '1' }] }])).toHaveLength(
    1,
  );
});

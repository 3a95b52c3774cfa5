import { readFileSync } from 'node:fs';
import { TESVO_GLYPHMAP, TESVO_NAMES } from './glyphs';

/** The code points that a font draws, from its table of segments (format 12). */
function readCodePoints(font: Buffer): Set<number> {
  const tables = Array.from({ length: font.readUInt16BE(4) }, (_, index) => 12 + index * 16);
  const record = tables.find((at) => font.toString('latin1', at, at + 4) === 'cmap') ?? 0;
  const cmap = font.readUInt32BE(record + 8);
  const encodings = Array.from({ length: font.readUInt16BE(cmap + 2) }, (_, index) => cmap + 4 + index * 8);
  const segments =
    encodings.map((at) => cmap + font.readUInt32BE(at + 4)).find((at) => font.readUInt16BE(at) === 12) ?? 0;
  const codePoints = new Set<number>();
  for (let index = 0; index < font.readUInt32BE(segments + 12); index++) {
    const group = segments + 16 + index * 12;
    for (let code = font.readUInt32BE(group); code <= font.readUInt32BE(group + 4); code++) codePoints.add(code);
  }
  return codePoints;
}

it('names exactly the glyphs that the shipped font draws', () => {
  const drawn = readCodePoints(readFileSync('assets/fonts/tesvo.ttf'));
  expect([...new Set(Object.values(TESVO_GLYPHMAP))].sort()).toEqual([...drawn].sort());
  expect(drawn.size).toBe(283);
  expect(TESVO_NAMES).toHaveLength(287);
});

it.each([
  ['badge-1', 0xe600],
  ['add-card', 0xe612],
  ['close', 0xe613],
  ['shopping-bag', 0xe640],
  ['linepay', TESVO_GLYPHMAP.line],
  ['checkcircle-unchecked', TESVO_GLYPHMAP['radiobutton-unchecked']],
  ['fold', TESVO_GLYPHMAP['arrow-up']],
  ['expand', TESVO_GLYPHMAP['arrow-down']],
  ['i', 0xe9a1],
  ['wifi', 0xe9ba],
  ['camera-close', 0xef01],
  ['flash-on', 0xef08],
] as const)('keeps %s where phones expect it', (name, codePoint) => {
  expect(TESVO_GLYPHMAP[name]).toBe(codePoint);
});

/**
 * Builds assets/fonts/tesvo.ttf from the outlines beside this file.
 *
 *   npx tsx tools/iconFont/build.ts
 *
 * One SVG a glyph, 1024 by 1024, one path of absolute M, L, Q, C and Z commands. Names that
 * share a code point share an outline, which bears the name of one of them. The conversion
 * to TrueType is done by svg2ttf, fetched when the script runs: the font changes too seldom
 * for every checkout to install it.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { TESVO_GLYPHMAP } from '../../src/shared/ui/primitives/glyphs';

const EM = 1024;
const DESCENT = 128;
const FONT = 'assets/fonts/tesvo.ttf';
const OUTLINES = join(__dirname, 'outlines');

/** The path with its vertical axis turned upwards from the base line, as fonts have it. */
function toFontUnits(path: string, name: string): string {
  if (/[^MLQCZ\d.\s-]/.test(path)) throw new Error(`${name}: only absolute M, L, Q, C and Z are understood`);
  return path.replace(/(-?[\d.]+) (-?[\d.]+)/g, (_, x, y) => `${x} ${EM - DESCENT - Number(y)}`);
}

const namesByCode = new Map<number, string[]>();
for (const [name, code] of Object.entries(TESVO_GLYPHMAP)) {
  namesByCode.set(code, [...(namesByCode.get(code) ?? []), name]);
}

const glyphs = [...namesByCode].map(([code, names]) => {
  const name = names.find((candidate) => existsSync(join(OUTLINES, `${candidate}.svg`)));
  if (!name) throw new Error(`No outline for ${names.join(' or ')}`);
  const path = / d="([^"]+)"/.exec(readFileSync(join(OUTLINES, `${name}.svg`), 'utf8'))?.[1];
  if (!path) throw new Error(`${name}: no path`);
  return `<glyph glyph-name="${name}" unicode="&#x${code.toString(16)};" d="${toFontUnits(path, name)}"/>`;
});

const scratch = mkdtempSync(join(tmpdir(), 'icon-font-'));
try {
  const source = join(scratch, 'tesvo.svg');
  writeFileSync(
    source,
    `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="tesvo" horiz-adv-x="${EM}">
<font-face font-family="tesvo" units-per-em="${EM}" ascent="${EM - DESCENT}" descent="${-DESCENT}"/>
<missing-glyph horiz-adv-x="${EM}"/>
${glyphs.join('\n')}
</font></defs></svg>`,
  );
  // A fixed time stamp: the same outlines give the same file.
  execFileSync('npm', ['exec', '--yes', '--package=svg2ttf@6.1.0', '--', 'svg2ttf', '--ts', '0', source, FONT], {
    stdio: 'inherit',
  });
} finally {
  rmSync(scratch, { recursive: true });
}
console.log(`${FONT}: ${glyphs.length} glyphs`);

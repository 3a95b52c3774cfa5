/**
 * Makes the app's text faces from the open Manrope family: the same outlines under the
 * family name that the theme asks for, because iOS finds a font by the name inside it.
 *
 *   npx tsx tools/textFont/build.ts
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const PACKAGE = '@expo-google-fonts/manrope@0.4.2';
/** Small enough to go with each page of the invented world's brands. */
const WEB_PACKAGE = '@fontsource-variable/manrope@5.3.0';
const FAMILY = 'Dorurorer';
/** The medium cut is the regular face: the lighter one looks thin in small sizes on dark screens. */
const FACES = [
  { source: '500Medium/Manrope_500Medium.ttf', style: 'Regular', weight: 400 },
  { source: '700Bold/Manrope_700Bold.ttf', style: 'Bold', weight: 700 },
];

interface Table {
  readonly tag: string;
  readonly data: Buffer;
}

function readTables(font: Buffer): Table[] {
  return Array.from({ length: font.readUInt16BE(4) }, (_, index) => {
    const record = 12 + index * 16;
    const start = font.readUInt32BE(record + 8);
    const length = font.readUInt32BE(record + 12);
    return {
      tag: font.toString('latin1', record, record + 4),
      data: Buffer.from(font.subarray(start, start + length)),
    };
  });
}

/** The names by their number; the Windows entries, which every reader understands. */
function readNames(table: Buffer): Map<number, string> {
  const texts = table.readUInt16BE(4);
  const names = new Map<number, string>();
  for (let index = 0; index < table.readUInt16BE(2); index++) {
    const record = 6 + index * 12;
    if (table.readUInt16BE(record) !== 3) continue;
    const start = texts + table.readUInt16BE(record + 10);
    const bytes = Buffer.from(table.subarray(start, start + table.readUInt16BE(record + 8)));
    names.set(table.readUInt16BE(record + 6), bytes.swap16().toString('utf16le'));
  }
  return names;
}

function writeNames(names: Map<number, string>): Buffer {
  const entries = [...names].sort(([first], [second]) => first - second);
  const texts = entries.map(([, text]) => Buffer.from(text, 'utf16le').swap16());
  const header = Buffer.alloc(6 + entries.length * 12);
  header.writeUInt16BE(entries.length, 2);
  header.writeUInt16BE(header.length, 4);
  let offset = 0;
  entries.forEach(([id], index) => {
    const length = texts[index]?.length ?? 0;
    [3, 1, 0x409, id, length, offset].forEach((value, field) => {
      header.writeUInt16BE(value, 6 + index * 12 + field * 2);
    });
    offset += length;
  });
  return Buffer.concat([header, ...texts]);
}

const pad = (data: Buffer): Buffer => Buffer.concat([data, Buffer.alloc((4 - (data.length % 4)) % 4)]);

function checksum(data: Buffer): number {
  const padded = pad(data);
  let sum = 0;
  for (let at = 0; at < padded.length; at += 4) sum = (sum + padded.readUInt32BE(at)) >>> 0;
  return sum;
}

function writeFont(header: Buffer, tables: readonly Table[]): Buffer {
  const directory = Buffer.alloc(12 + tables.length * 16);
  header.copy(directory, 0, 0, 12);
  let offset = directory.length;
  let headAt = 0;
  tables.forEach(({ tag, data }, index) => {
    if (tag === 'head') {
      data.writeUInt32BE(0, 8);
      headAt = offset;
    }
    const record = 12 + index * 16;
    directory.write(tag, record, 'latin1');
    [checksum(data), offset, data.length].forEach((value, field) => {
      directory.writeUInt32BE(value, record + 4 + field * 4);
    });
    offset += pad(data).length;
  });
  const font = Buffer.concat([directory, ...tables.map(({ data }) => pad(data))]);
  // The format's own constant: the whole file must add up to it.
  font.writeUInt32BE((0xb1b0afba - checksum(font)) >>> 0, headAt + 8);
  return font;
}

function rename(font: Buffer, style: string, weight: number): Buffer {
  const tables = readTables(font).map((table) => {
    if (table.tag === 'OS/2') table.data.writeUInt16BE(weight, 4);
    if (table.tag !== 'name') return table;
    const names = readNames(table.data);
    names.set(1, FAMILY).set(2, style).set(3, `${FAMILY}-${style}`);
    names.set(4, `${FAMILY} ${style}`).set(6, `${FAMILY}-${style}`);
    for (const typographic of [16, 17, 25]) names.delete(typographic);
    return { tag: 'name', data: writeNames(names) };
  });
  return writeFont(font, tables);
}

function unpack(name: string): string {
  const [archive = ''] = execFileSync('npm', ['pack', '--silent', name], { cwd: scratch, encoding: 'utf8' }).split(
    '\n',
  );
  execFileSync('tar', ['-xzf', archive], { cwd: scratch });
  return join(scratch, 'package');
}

const scratch = mkdtempSync(join(tmpdir(), 'text-font-'));
try {
  const faces = unpack(PACKAGE);
  for (const { source, style, weight } of FACES) {
    writeFileSync(`assets/fonts/${FAMILY}-${style}.ttf`, rename(readFileSync(join(faces, source)), style, weight));
  }
  copyFileSync(join(faces, 'LICENSE_FONT'), `assets/fonts/${FAMILY}-LICENSE.txt`);
  copyFileSync(
    join(unpack(WEB_PACKAGE), 'files/manrope-latin-wght-normal.woff2'),
    'tools/backend/web/shared/text.woff2',
  );
} finally {
  rmSync(scratch, { recursive: true });
}

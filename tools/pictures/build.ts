/**
 * Draws the app's own pictures into assets/images and the signs of ways to pay into assets/payment.
 *
 *   npx tsx tools/pictures/build.ts
 *
 * The brands' signs come from Simple Icons (public domain, CC0), fetched when the script runs: the
 * pictures change too seldom for every checkout to install the set.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { group, path, rect } from '../backend/world/art/shapes';
import { ensureChromium } from '../chromium';
import { PAYMENT_SIGNS, type PaymentSign, TILE } from './payments';
import { SCENES } from './scenes';
import { drawPng, drawWebp } from './webp';

const ICON_SET = 'simple-icons@16.37.0';
const ICON_SIDE = 24;

/** Calls back with a reader of the set's outlines. */
function withIcons<Result>(use: (outline: (name: string) => string) => Result): Result {
  const scratch = mkdtempSync(join(tmpdir(), 'icons-'));
  try {
    execFileSync('npm', ['install', '--prefix', scratch, '--no-save', '--ignore-scripts', '--silent', ICON_SET]);
    return use((name) => {
      const icon = readFileSync(join(scratch, 'node_modules/simple-icons/icons', `${name}.svg`), 'utf8');
      const outline = / d="([^"]+)"/.exec(icon)?.[1];
      if (!outline) throw new Error(`${name}: no outline`);
      return outline;
    });
  } finally {
    rmSync(scratch, { recursive: true });
  }
}

const font = readFileSync('assets/fonts/Dorurorer-Bold.ttf').toString('base64');
const STYLE = `<style>@font-face{font-family:Own;src:url(data:font/ttf;base64,${font})}text{font-family:Own;font-weight:bold}body{margin:0}svg{display:block}</style>`;

function drawSign(
  { icon, color = '#000', isWide, label, drawing = '' }: PaymentSign,
  outline: (name: string) => string,
): string {
  const side = label ? 52 : isWide ? 132 : 84;
  const left = label ? 26 : (TILE.width - side) / 2;
  const mark = icon
    ? group(`translate(${left} ${(TILE.height - side) / 2}) scale(${side / ICON_SIDE})`, path(outline(icon), color))
    : '';
  const letters = label?.length ?? 0;
  const text = label
    ? `<text x="${icon ? 132 : TILE.width / 2}" y="${TILE.height / 2}" dominant-baseline="central" text-anchor="middle" font-size="${letters > 8 ? 27 : 34}" fill="${color}">${label}</text>`
    : '';
  const tile = rect(2, 2, TILE.width - 4, TILE.height - 4, '#fff', 'rx="16" stroke="#D9D9DE" stroke-width="3"');
  return tile + mark + text + drawing;
}

async function draw(page: Page, file: string, drawing: string, width: number, height: number): Promise<void> {
  const content = `${STYLE}<svg width="${width}" height="${height}">${drawing}</svg>`;
  const toFile = file.endsWith('.png') ? drawPng : drawWebp;
  writeFileSync(file, await toFile(page, content, { width, height }));
}

async function build(): Promise<void> {
  const signs = withIcons((outline) =>
    Object.entries(PAYMENT_SIGNS).map(([name, sign]) => [name, drawSign(sign, outline)] as const),
  );
  mkdirSync('assets/payment', { recursive: true });
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  try {
    const page = await browser.newPage();
    for (const [name, { drawing, width, height }] of Object.entries(SCENES)) {
      await draw(page, `assets/images/${name}.webp`, drawing, width, height);
    }
    for (const [name, drawing] of signs) {
      await draw(page, `assets/payment/${name}.png`, drawing, TILE.width, TILE.height);
    }
  } finally {
    await browser.close();
  }
}

build().catch((cause: unknown) => {
  console.error(cause);
  process.exitCode = 1;
});

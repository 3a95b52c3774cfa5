/**
 * Draws the pictures of the invented world into ../images: `npx tsx tools/backend/world/art/draw.ts`.
 *
 * The lettering uses open fonts of Debian: fonts-bebas-neue, -comfortaa, -ebgaramond, -jura,
 * -league-spartan, -leckerli-one, -lobster, -play, -quicksand and -reggae.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { ensureChromium } from '../../../chromium';
import { ART } from './brands';
import { HEIGHT, WIDTH } from './shapes';

const FOLDER = join(__dirname, '../images');
const QUALITY = 0.86;

const svg = (content: string, width: number, height: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${content}</svg>`;

async function draw(page: Page, name: string, drawing: string, width: number, height: number): Promise<void> {
  const data = await page.evaluate(
    async ([source, wide, high, quality]) => {
      const image = new Image();
      image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(source)}`;
      await image.decode();
      const canvas = document.createElement('canvas');
      canvas.width = wide;
      canvas.height = high;
      canvas.getContext('2d')?.drawImage(image, 0, 0, wide, high);
      return canvas.toDataURL('image/webp', quality);
    },
    [drawing, width, height, QUALITY] as const,
  );
  writeFileSync(join(FOLDER, `${name}.webp`), Buffer.from(data.slice(data.indexOf(',') + 1), 'base64'));
}

async function main(): Promise<void> {
  mkdirSync(FOLDER, { recursive: true });
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  const page = await browser.newPage();
  for (const [name, { scene, lettering, logo }] of Object.entries(ART)) {
    const card = svg(scene + lettering, WIDTH, HEIGHT);
    await draw(page, `${name}-card`, card, WIDTH, HEIGHT);
    await draw(page, `${name}-thumb`, card, 404, 255);
    await draw(page, `${name}-hero`, svg(scene, WIDTH, HEIGHT), 900, 567);
    await draw(page, `${name}-logo`, svg(logo, 100, 100), 256, 256);
  }
  await browser.close();
}

main();

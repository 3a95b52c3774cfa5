/**
 * Draws the pictures of the invented world into ../images: `npx tsx tools/backend/world/art/draw.ts`,
 * with names of brands to draw these alone.
 *
 * The lettering uses open fonts of Debian: fonts-bebas-neue, -comfortaa, -ebgaramond, -jura,
 * -league-spartan, -leckerli-one, -lobster, -play, -quicksand and -reggae.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { ensureChromium } from '../../../chromium';
import { ART } from './brands';
import { type BrandArt, HEIGHT, WIDTH } from './shapes';

/**
 * Turns each brand's SVG text into WebP files by letting a headless Chromium paint it on a canvas.
 * `main` picks the brands, wraps their pieces in an `svg` root and calls `draw` for one picture
 * after another on a single shared page. Every face gives a card and a thumb, while hero and logo
 * are made once per brand. The hero is the bare scene, so a scene must look finished without its
 * lettering.
 */
const FOLDER = join(__dirname, '../images');
const QUALITY = 0.86;
const THUMB_WIDTH = 404;
const [, , ...only] = process.argv;

const svg = (content: string, width: number, height: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${content}</svg>`;

async function draw(page: Page, name: string, drawing: string, width: number, height: number): Promise<void> {
  const data = await page.evaluate(
    async ([source, wide, high, quality]) => {
      const image = new Image();
      // Colours such as `#fff` put `#` into the source, which would start a URL fragment and cut
      // the drawing short if it were not encoded.
      image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(source)}`;
      // Drawing before the image is decoded would leave the canvas blank; malformed SVG rejects
      // here and ends the run.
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
  const art: [string, BrandArt][] = Object.entries(ART);
  for (const [name, { scene, lettering, logo, faces, size }] of art) {
    if (only.length > 0 && !only.includes(name)) continue;
    const [width, height] = size ?? [WIDTH, HEIGHT];
    for (const [face, drawing] of Object.entries({ [name]: scene + lettering, ...faces })) {
      const card = svg(drawing, width, height);
      await draw(page, `${face}-card`, card, width, height);
      // The height follows the card's own shape: 1012 by 638 becomes 404 by 255, and 1400 by 560
      // becomes 404 by 162.
      await draw(page, `${face}-thumb`, card, THUMB_WIDTH, Math.round((THUMB_WIDTH * height) / width));
    }
    await draw(page, `${name}-hero`, svg(scene, width, height), 900, Math.round((900 * height) / width));
    await draw(page, `${name}-logo`, svg(logo, 100, 100), 256, 256);
  }
  await browser.close();
}

main();

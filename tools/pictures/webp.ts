/** Pictures of pages, in the format in which the app ships them. */
import type { Page } from 'playwright-core';

interface Size {
  readonly width: number;
  readonly height: number;
}

export async function drawPng(page: Page, content: string, size: Size): Promise<Buffer> {
  await page.setViewportSize(size);
  await page.setContent(content);
  await page.evaluate(() => document.fonts.ready);
  return page.screenshot({ omitBackground: true });
}

export async function drawWebp(page: Page, content: string, size: Size): Promise<Buffer> {
  const png = await drawPng(page, content, size);
  const webp = await page.evaluate(
    async (source) => {
      const image = new Image();
      image.src = source;
      await image.decode();
      const canvas = document.createElement('canvas');
      canvas.width = image.width;
      canvas.height = image.height;
      canvas.getContext('2d')?.drawImage(image, 0, 0);
      return canvas.toDataURL('image/webp', 0.9);
    },
    `data:image/png;base64,${png.toString('base64')}`,
  );
  return Buffer.from(webp.slice(webp.indexOf(',') + 1), 'base64');
}

/** Records the loop on the cinema's letter into ../images: `npx tsx tools/backend/world/art/film.ts`. */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { ensureChromium } from '../../../chromium';

/** A projector's reel, its light, and the dust in it. Kept as text: the page knows nothing of our compiler's helpers. */
const RECORD = `(async () => {
  const LENGTH = 3000;
  const [width, height, x, y] = [480, 320, 70, 60];
  const turn = 2 * Math.PI;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d');
  const disc = (cx, cy, radius, color) => {
    pen.fillStyle = color;
    pen.beginPath();
    pen.arc(cx, cy, radius, 0, turn);
    pen.fill();
  };
  const shade = (gradient, ...stops) => {
    stops.forEach(([at, color]) => gradient.addColorStop(at, color));
    return gradient;
  };
  const dust = Array.from({ length: 70 }, (_, index) => [index * 0.618 % 1, index * 0.377 % 1, 0.6 + index * 0.71 % 1 * 1.6]);
  const draw = (part) => {
    const sway = Math.sin(part * turn);
    pen.fillStyle = shade(pen.createLinearGradient(0, 0, 0, height), [0, '#1a1026'], [1, '#2c1220']);
    pen.fillRect(0, 0, width, height);
    const glow = [0, 'rgba(255,236,190,' + (0.85 + 0.1 * sway) + ')'];
    pen.fillStyle = shade(pen.createRadialGradient(x, y, 4, x, y, 460), glow, [0.25, 'rgba(255,210,150,.38)'], [1, 'rgba(255,190,140,0)']);
    pen.beginPath();
    pen.moveTo(x, y);
    pen.lineTo(520, 90 + 14 * sway);
    pen.lineTo(520, 330);
    pen.lineTo(260 + 10 * sway, 340);
    pen.fill();
    disc(x, y, 46, '#0d0813');
    for (let hole = 0; hole < 5; hole += 1) {
      const angle = (hole + part) * turn / 5;
      disc(x + 27 * Math.cos(angle), y + 27 * Math.sin(angle), 9.5, '#f4c77b');
    }
    disc(x, y, 5, '#f4c77b');
    for (const [place, start, radius] of dust) {
      const way = (start + part) % 1;
      const [angle, distance] = [0.08 + place * 0.85, 70 + way * 400];
      const color = 'rgba(255,240,210,' + Math.sin(way * Math.PI) * 0.7 + ')';
      disc(x + distance * Math.cos(angle), y + distance * Math.sin(angle), radius, color);
    }
  };
  const recorder = new MediaRecorder(canvas.captureStream(24), { mimeType: 'video/webm;codecs=vp8', videoBitsPerSecond: 260000 });
  const parts = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  const ended = new Promise((resolve) => (recorder.onstop = resolve));
  const begin = performance.now();
  draw(0);
  recorder.start();
  while (performance.now() - begin < LENGTH) {
    await new Promise(requestAnimationFrame);
    draw((performance.now() - begin) % LENGTH / LENGTH);
  }
  recorder.stop();
  await ended;
  const bytes = new Uint8Array(await new Blob(parts).arrayBuffer());
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
})()`;

/**
 * Runs the recording script in a blank page and stores what it returns. The clip loops without a
 * jump because everything in it comes back to its start as `part` goes from 0 to 1: the sway makes
 * one full sine turn, each grain of dust wraps by `% 1`, and the five holes move on by a fifth of
 * a turn, 72 degrees, so each lands where its neighbour was. A sixth hole would need the divisor 5
 * changed with it.
 */
async function main(): Promise<void> {
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  // The script is one async expression, so `evaluate` waits for its promise and hands over the
  // final string. Frames are captured in real time, which makes this step take at least the three
  // seconds of `LENGTH`. Base64 is used since the result has to cross from the page to Node as
  // plain serialisable data.
  const data = await (await browser.newPage()).evaluate<string>(RECORD);
  // `btoa` gives bare base64 without a data URL prefix, so nothing is sliced off here, unlike in
  // draw.ts. The folder must exist already, as only draw.ts creates it.
  writeFileSync(join(__dirname, '../images/cinevane-reel.webm'), Buffer.from(data, 'base64'));
  await browser.close();
}

main();

/** A code on white paper, as a picture that can be held before the camera of a browser. */
import { type Barcode, drawBarcode } from '../drawing/drawBarcode';

const MARGIN = 0.12;
const SIDE = 800;

export async function printCode(code: Barcode): Promise<string> {
  const { svg } = await drawBarcode(code);
  const [, width = 1, height = 1] = (/viewBox="0 0 ([\d.]+) ([\d.]+)"/.exec(svg) ?? []).map(Number);
  const scale = (SIDE * (1 - 2 * MARGIN)) / Math.max(width, height);
  const [x, y] = [width, height].map((length) => (SIDE - length * scale) / 2);
  const placed = svg.replace('<svg ', `<svg x="${x}" y="${y}" width="${width * scale}" height="${height * scale}" `);
  const size = `width="${SIDE}" height="${SIDE}"`;
  const paper = `<svg xmlns="http://www.w3.org/2000/svg" ${size}><rect ${size} fill="white"/>${placed}</svg>`;
  return `data:image/svg+xml;base64,${btoa(paper)}`;
}

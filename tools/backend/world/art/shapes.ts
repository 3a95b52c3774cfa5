/** Small helpers for drawings written as SVG text. */

export const WIDTH = 1012;
export const HEIGHT = 638;

export interface BrandArt {
  scene: string;
  lettering: string;
  logo: string;
  /** Further faces of the card by name, each a whole drawing. */
  faces?: Readonly<Record<string, string>>;
  /** Of a card that is no rectangle of the usual size; its scene draws the outline, too. */
  size?: readonly [width: number, height: number];
}

/** One piece of drawing for each whole number below `count`. */
export const times = (count: number, draw: (index: number) => string): string =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

export const round = (value: number): number => Math.round(value * 10) / 10;

export function polar(x: number, y: number, radius: number, degrees: number): [number, number] {
  const angle = (degrees * Math.PI) / 180;
  return [round(x + radius * Math.cos(angle)), round(y + radius * Math.sin(angle))];
}

export const circle = (x: number, y: number, radius: number, fill: string, more = ''): string =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(radius)}" fill="${fill}" ${more}/>`;

export const rect = (x: number, y: number, width: number, height: number, fill: string, more = ''): string =>
  `<rect x="${round(x)}" y="${round(y)}" width="${round(width)}" height="${round(height)}" fill="${fill}" ${more}/>`;

export const background = (fill: string): string => rect(0, 0, WIDTH, HEIGHT, fill);

export const path = (d: string, fill: string, more = ''): string => `<path d="${d}" fill="${fill}" ${more}/>`;

export const line = (d: string, stroke: string, width: number, more = ''): string =>
  path(d, 'none', `stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}`);

export const text = (
  content: string,
  x: number,
  y: number,
  size: number,
  font: string,
  fill: string,
  more = '',
): string =>
  `<text x="${x}" y="${y}" font-family="${font}" font-size="${size}" fill="${fill}" ${more}>${content}</text>`;

/** A colour run over the whole drawing; the angle is that of the run, 90 leads downwards. */
export function gradient(id: string, degrees: number, ...colors: string[]): string {
  const [x, y] = polar(0, 0, 0.5, degrees);
  const stops = colors.map((color, index) => `<stop offset="${index / (colors.length - 1)}" stop-color="${color}"/>`);
  const ends = `x1="${0.5 - x}" y1="${0.5 - y}" x2="${0.5 + x}" y2="${0.5 + y}"`;
  return `<defs><linearGradient id="${id}" ${ends}>${stops.join('')}</linearGradient></defs>`;
}

export function glow(id: string, color: string): string {
  const stops = `<stop offset="0" stop-color="${color}"/><stop offset="1" stop-color="${color}" stop-opacity="0"/>`;
  return `<defs><radialGradient id="${id}">${stops}</radialGradient></defs>`;
}

export const group = (transform: string, content: string, more = ''): string =>
  `<g transform="${transform}" ${more}>${content}</g>`;

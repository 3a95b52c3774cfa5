/** Links to the pictures that are drawn for the world. */
import { WORLD_ORIGIN } from '../http/origin';

export const picture = (name: string): string => `${WORLD_ORIGIN}/images/${name}.webp`;

export const logo = (name: string) => ({
  front: picture(`${name}-logo`),
  standard: picture(`${name}-logo`),
  thumbnail: picture(`${name}-logo`),
});

const CARD_SIZE = { width: 1012, height: 638 };

export const cardImage = (name: string, size = CARD_SIZE) => ({
  front: picture(`${name}-card`),
  thumbnail: picture(`${name}-thumb`),
  ...size,
  ...(size !== CARD_SIZE && { irregularShape: true, transparency: true }),
});

/**
 * The pictures that stand in where a brand, a person or a place brings none. They are seen beside
 * brands' own pictures and while those load, so they stay calm and suit light and dark screens alike.
 */
import { CANVAS, HOLE, LEAN, LEFT_PIECE, rightPiece } from '../../src/shared/ui/logo/logoShape';
import { circle, gradient, group, line, path, polar, rect, times } from '../backend/world/art/shapes';

interface Scene {
  readonly width: number;
  readonly height: number;
  readonly drawing: string;
}

const AMBER = '#FFB300';
const DEEP_AMBER = '#F09A00';
const CORAL = '#FF6B4A';
const INK = '#3C3C43';

/** The logo on a square of the given side, around the given middle. */
function heart(x: number, y: number, side: number, fill: string, backOpacity = 0.6): string {
  const scale = side / CANVAS;
  // The middle of the heart lies a little below the middle of its canvas.
  const pieces =
    path(LEFT_PIECE, fill, `fill-opacity="${backOpacity}"`) +
    path(rightPiece(HOLE.radius), fill, 'fill-rule="evenodd"');
  return group(`translate(${x - side / 2} ${y - side / 2 - 22 * scale}) scale(${scale})`, group(LEAN, pieces));
}

const CARD = { width: 960, height: 600 };

const backdrop = (width: number, height: number): string =>
  gradient('grey', 60, '#6C6C74', '#4B4B52') +
  rect(0, 0, width, height, 'url(#grey)') +
  times(3, (index) =>
    circle(width * 0.86, height * 0.1, 190 + index * 130, 'none', 'stroke="#fff" stroke-width="2" opacity="0.07"'),
  );

const faint = (drawing: string): string => group('', drawing, 'opacity="0.34"');

const tag = group(
  'translate(480 315) rotate(-14)',
  path('M-190 -78A34 34 0 0 1 -156 -112H92L190 0L92 112H-156A34 34 0 0 1 -190 78Z', '#fff') +
    circle(112, 0, 19, '#5A5A62') +
    group(
      'translate(-52 0)',
      circle(-44, -34, 21, 'none', 'stroke="#5A5A62" stroke-width="13"') +
        circle(44, 34, 21, 'none', 'stroke="#5A5A62" stroke-width="13"') +
        line('M42 -52L-42 52', '#5A5A62', 13),
    ),
);

const envelope = group(
  'translate(480 300)',
  rect(-170, -112, 340, 224, '#fff', 'rx="34"') + line('M-132 -70L-22 18Q0 36 22 18L132 -70', '#5A5A62', 17),
);

/** A box with a ribbon; the lid lies on it, or flies off. */
function gift(isOpen: boolean): string {
  const lid =
    rect(96, 168, 320, 74, DEEP_AMBER, 'rx="20"') +
    rect(228, 168, 56, 74, CORAL) +
    line(
      'M256 166C196 166 156 136 168 104C182 70 246 100 256 166C266 100 330 70 344 104C356 136 316 166 256 166Z',
      CORAL,
      24,
    );
  const box =
    path('M118 236H394V392A34 34 0 0 1 360 426H152A34 34 0 0 1 118 392Z', AMBER) + rect(228, 236, 56, 190, CORAL);
  if (!isOpen) return box + lid;
  const sparks = times(9, (index) => {
    const [x, y] = polar(236, 270, index % 2 ? 150 : 206, 196 + index * 11);
    return index % 3 === 2 ? heart(x, y, 84, CORAL) : circle(x, y, index % 2 ? 11 : 15, index % 2 ? '#4FB3A5' : AMBER);
  });
  return sparks + group('translate(0 52)', box) + group('translate(66 8) rotate(16 256 205) scale(0.9)', lid);
}

const stamp = (isFilled: boolean): string =>
  isFilled
    ? circle(128, 128, 116, AMBER) +
      circle(128, 128, 101, 'none', 'stroke="#fff" stroke-width="4" opacity="0.7"') +
      heart(128, 128, 168, '#fff')
    : circle(128, 128, 113, '#8C8C92', 'fill-opacity="0.14"') +
      circle(
        128,
        128,
        113,
        'none',
        'stroke="#8C8C92" stroke-width="6" stroke-dasharray="16 14.4" stroke-linecap="round"',
      );

const SKIN = '#FFF4DC';

const bust = (background: string, back: string, front: string): string =>
  rect(0, 0, 256, 256, background) +
  back +
  path('M128 160C186 160 222 198 226 256H30C34 198 70 160 128 160Z', SKIN) +
  circle(128, 104, 50, SKIN) +
  front;

const AVATARS = {
  unknown: bust('#8E8E96', '', ''),
  female: bust(
    '#C77F5B',
    path('M128 38C176 38 192 76 192 112V178Q192 196 174 196H82Q64 196 64 178V112C64 76 80 38 128 38Z', '#6E3B26'),
    path('M78 108C78 70 98 50 128 50C158 50 178 70 178 108C150 104 130 92 120 74C112 92 98 104 78 108Z', '#6E3B26'),
  ),
  male: bust(
    '#5F8598',
    '',
    path(
      'M74 102C68 58 96 40 130 40C168 40 188 64 182 102C176 86 168 80 156 78C130 82 104 80 92 76C82 82 78 90 74 102Z',
      '#2E4450',
    ),
  ),
};

/** A drop with its tip at the bottom middle of a picture 120 by 150. */
const pin = (fill: string, mark: string): string =>
  path('M60 142C34 108 10 84 10 56A50 50 0 0 1 110 56C110 84 86 108 60 142Z', fill, 'stroke="#fff" stroke-width="7"') +
  mark;

const amberSquare = (more = ''): string =>
  gradient('amber', 90, '#FFC233', '#FFAB00') + rect(0, 0, 512, 512, 'url(#amber)', more);

const card = (drawing: string): Scene => ({ ...CARD, drawing: backdrop(CARD.width, CARD.height) + drawing });
const square = (side: number, drawing: string): Scene => ({ width: side, height: side, drawing });
const marker = (drawing: string): Scene => ({ width: 120, height: 150, drawing });

export const SCENES: Readonly<Record<string, Scene>> = {
  card: card(heart(480, 300, 560, '#fff', 0.3).replace('<g', '<g opacity="0.2"')),
  offer: card(faint(tag)),
  message_cover: card(faint(envelope)),
  default_stamp_stamped: square(256, stamp(true)),
  default_stamp_empty: square(256, stamp(false)),
  gift: square(512, gift(false)),
  gift_use: square(512, gift(true)),
  unknown: square(256, AVATARS.unknown),
  female: square(256, AVATARS.female),
  male: square(256, AVATARS.male),
  orvik_logo: square(512, amberSquare() + heart(256, 256, 430, '#fff')),
  orvik: square(512, heart(256, 256, 560, AMBER)),
  orvik_app_logo: square(512, amberSquare('rx="116"') + heart(256, 256, 430, '#fff')),
  selectedpin: marker(pin(AMBER, heart(60, 57, 84, '#fff'))),
  pin: marker(pin(INK, circle(60, 56, 17, '#fff'))),
  androidpin: marker(pin(DEEP_AMBER, circle(60, 56, 17, '#fff'))),
};

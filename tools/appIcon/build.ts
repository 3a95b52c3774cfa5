/**
 * Draws the app icon, the launch picture and their relatives from the logo into assets/images.
 *
 *   npx tsx tools/appIcon/build.ts
 */
import { chromium } from 'playwright-core';
import { CANVAS, HOLE, LEAN, LEFT_PIECE, PIVOT, rightPiece } from '../../src/shared/ui/logo/logoShape';
import { ensureChromium } from '../chromium';

const AMBER = 'linear-gradient(#ffc233, #ffab00)';

interface Picture {
  readonly file: string;
  readonly side: number;
  /** Share of the side that the logo's own canvas takes. */
  readonly scale: number;
  readonly background?: string;
  /** One flat colour, for systems that tint the picture themselves. */
  readonly isMask?: boolean;
  /** As the app's own splash begins, which takes over from the launch picture. */
  readonly isClosed?: boolean;
}

const PICTURES: readonly Picture[] = [
  { file: 'icon.png', side: 1024, scale: 0.86, background: AMBER },
  // Android cuts any shape out of the middle two thirds.
  { file: 'adaptive-foreground.png', side: 1024, scale: 0.62 },
  { file: 'adaptive-background.png', side: 1024, scale: 0, background: AMBER },
  { file: 'adaptive-monochrome.png', side: 1024, scale: 0.62, isMask: true },
  { file: 'notification.png', side: 96, scale: 1.1, isMask: true },
  { file: 'splash.png', side: 480, scale: 1, isClosed: true },
  { file: 'favicon.png', side: 48, scale: 1.05, background: AMBER },
];

function drawHeart(isMask: boolean): string {
  // The gap between the pieces replaces the difference in tone that a mask cannot show.
  const gap = `<mask id="gap"><rect x="-${CANVAS}" y="-${CANVAS}" width="${3 * CANVAS}" height="${3 * CANVAS}" fill="#fff"/>
    <path d="${rightPiece(0)}" fill="#000" stroke="#000" stroke-width="70"/></mask>`;
  return `<g transform="${LEAN}">
    ${isMask ? gap : ''}
    <path d="${LEFT_PIECE}" ${isMask ? 'mask="url(#gap)"' : 'fill-opacity="0.6"'}/>
    <path d="${rightPiece(HOLE.radius)}" fill-rule="evenodd"/>
  </g>`;
}

const CLOSED = [
  { piece: LEFT_PIECE, angle: 45 },
  { piece: rightPiece(0), angle: -45 },
]
  .map(({ piece, angle }) => `<path d="${piece}" transform="rotate(${angle} ${PIVOT.x} ${PIVOT.y}) ${LEAN}"/>`)
  .join('');

function draw({ side, scale, background = 'transparent', isMask = false, isClosed = false }: Picture): string {
  const logoSide = side * scale;
  // The middle of the heart lies a little below the middle of its canvas.
  const top = isClosed ? 0 : 22;
  return `<body style="margin:0;width:${side}px;height:${side}px;background:${background};display:grid;place-items:center;overflow:hidden">
    <svg width="${logoSide}" height="${logoSide}" viewBox="0 ${top} ${CANVAS} ${CANVAS}" fill="#fff" style="overflow:visible">
      ${isClosed ? CLOSED : drawHeart(isMask)}
    </svg></body>`;
}

async function build(): Promise<void> {
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  try {
    const page = await browser.newPage();
    for (const picture of PICTURES) {
      await page.setViewportSize({ width: picture.side, height: picture.side });
      await page.setContent(draw(picture));
      await page.screenshot({ path: `assets/images/${picture.file}`, omitBackground: true });
    }
  } finally {
    await browser.close();
  }
}

build().catch((cause: unknown) => {
  console.error(cause);
  process.exitCode = 1;
});

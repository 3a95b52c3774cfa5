/**
 * The product's logo: a card and a tag that lean together into a heart.
 *
 * Both pieces are drawn upright, from the heart's tip, and then leant to the left as a whole.
 */
export const CANVAS = 1200;
export const LEAN = 'translate(600 1017.8) rotate(-45)';

/** What both pieces turn about while the logo opens. */
export const PIVOT = { x: 600, y: 640 };

const WIDTH = 400;
const ARM = 695.4;
const CORNER = 140;

/** The tag's hole on the canvas, and in the upright drawing. */
export const HOLE = { x: 808.895, y: 526.086, radius: 70.3, uprightX: 495.4, uprightY: -200 };

function card(left: number, height: number): string {
  'worklet';
  const right = left + WIDTH;
  const corner = `A${CORNER} ${CORNER} 0 0 1`;
  return [
    `M${left + CORNER} ${-height}H${right - CORNER}${corner} ${right} ${CORNER - height}`,
    `V${-CORNER}${corner} ${right - CORNER} 0H${left + CORNER}${corner} ${left} ${-CORNER}`,
    `V${CORNER - height}${corner} ${left + CORNER} ${-height}Z`,
  ].join('');
}

export const LEFT_PIECE = card(0, ARM);

/** To be filled by the even-odd rule, which leaves the hole open. */
export function rightPiece(holeRadius: number): string {
  'worklet';
  const tag = card(ARM - WIDTH, WIDTH);
  if (holeRadius <= 0) return tag;
  const arc = `a${holeRadius} ${holeRadius} 0 1 0`;
  return `${tag}M${HOLE.uprightX - holeRadius} ${HOLE.uprightY}${arc} ${2 * holeRadius} 0${arc} ${-2 * holeRadius} 0Z`;
}

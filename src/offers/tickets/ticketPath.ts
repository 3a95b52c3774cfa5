/** The outline of a paper ticket: rounded corners, and a notch in each side where it is torn. */
export const TICKET_CUTOUT_RADIUS = 15;

interface TicketOutline {
  readonly width: number;
  readonly height: number;
  readonly borderRadius: number;
  readonly cutoutRadius: number;
  /** From the top to the tear line. */
  readonly tear: number;
}

export function ticketPath({ width: w, height: h, borderRadius, cutoutRadius: c, tear: y }: TicketOutline): string {
  const r = Math.min(borderRadius, w / 2, h / 2);
  const corner = (x: number, end: number) => `A${r} ${r} 0 0 1 ${x} ${end}`;
  const notch = (x: number, end: number) => `A${c} ${c} 0 0 0 ${x} ${end}`;
  return [
    `M${r} 0 H${w - r} ${corner(w, r)}`,
    `V${y - c} ${notch(w, y + c)} V${h - r} ${corner(w - r, h)}`,
    `H${r} ${corner(0, h - r)}`,
    `V${y + c} ${notch(0, y - c)} V${r} ${corner(r, 0)} Z`,
  ].join(' ');
}

/** Where the dashes of the tear line have their middles. */
export function perforation(width: number, cutoutRadius: number, spacing: number): number[] {
  const first = cutoutRadius + spacing / 2;
  const count = Math.floor((width - 2 * first) / spacing) + 1;
  return Array.from({ length: Math.max(0, count) }, (_, index) => first + index * spacing);
}

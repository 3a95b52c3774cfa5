/** How high a sheet is whose page says how much room it needs. */
import { BOTTOM_SHEET } from '@/shared/ui/theme/layout';
import { SIZE, SPACING } from '@/shared/ui/theme/tokens';

/** Until the page asks. */
export const APPLET_BOTTOM_MODAL_INITIAL_HEIGHT = 200;
/** Between the sheet's edge and the page. */
const CHROME = { handle: SIZE.m32, none: SIZE.m20 };
export const APPLET_BOTTOM_MODAL_INITIAL_SNAP = APPLET_BOTTOM_MODAL_INITIAL_HEIGHT + CHROME.handle;

const chromeOf = (hideHandle: boolean): number => (hideHandle ? CHROME.none : CHROME.handle);

/** What the page adds to the room that every sheet has at its top. */
export const marginOf = (hideHandle: boolean): number => chromeOf(hideHandle) - SIZE[BOTTOM_SHEET.handleSpace];

interface SheetRoom {
  readonly windowHeight: number;
  readonly insets: { readonly top: number; readonly bottom: number };
  readonly edgeToEdgeTop: boolean;
  readonly edgeToEdgeBottom: boolean;
  /** Beside the room that every sheet has at its top: the line that says who speaks, or a margin. */
  readonly above: number;
}

export function fitPage(wanted: number, room: SheetRoom): { readonly page: number; readonly sheet: number } {
  const { windowHeight, insets, edgeToEdgeTop, edgeToEdgeBottom, above } = room;
  const chrome = SIZE[BOTTOM_SHEET.handleSpace] + above;
  const top = edgeToEdgeTop ? 0 : insets.top || SPACING.xl;
  const bottom = edgeToEdgeBottom ? 0 : insets.bottom || SPACING.xl;
  const page = Math.min(wanted, windowHeight - top - bottom - chrome);
  return { page, sheet: page + chrome };
}

/** How high a sheet is whose page says how much room it needs. */
import { SPACING } from '@/shared/ui/theme/tokens';

/** Until the page asks. */
export const APPLET_BOTTOM_MODAL_INITIAL_HEIGHT = 200;
/** Between the handle and the page. */
export const PAGE_MARGIN = 8;
const HANDLE_HEIGHT = 24;
export const APPLET_BOTTOM_MODAL_INITIAL_SNAP = APPLET_BOTTOM_MODAL_INITIAL_HEIGHT + HANDLE_HEIGHT + PAGE_MARGIN;

interface SheetRoom {
  readonly windowHeight: number;
  readonly insets: { readonly top: number; readonly bottom: number };
  readonly edgeToEdgeTop: boolean;
  readonly edgeToEdgeBottom: boolean;
  readonly hideHandle: boolean;
}

export function fitPage(wanted: number, room: SheetRoom): { readonly page: number; readonly sheet: number } {
  const { windowHeight, insets, edgeToEdgeTop, edgeToEdgeBottom, hideHandle } = room;
  const chrome = (hideHandle ? SPACING.md : HANDLE_HEIGHT) + PAGE_MARGIN;
  const top = edgeToEdgeTop ? 0 : insets.top || SPACING.xl;
  const bottom = edgeToEdgeBottom ? 0 : insets.bottom || SPACING.xl;
  const page = Math.min(wanted, windowHeight - top - bottom - chrome);
  return { page, sheet: page + chrome };
}

/** The logo's way from the promise of a wallet to the head of the form that opens it. */
import type { MorphRect } from '@/shared/ui/morph/context';
import { BORDER_RADIUS, SIZE, SPACING } from '@/shared/ui/theme/tokens';

export const LOGO_FLIGHT = 'orvik-logo-reception';
export const PROFILE_LOGO_SIZE = SIZE.m80;

/** Below the system's bar. The form begins here, with its logo. */
export const getProfileTop = (inset: number): number => (inset || SPACING.md) + SPACING.xl;

export const getProfileLogoPlace = (windowWidth: number, inset: number): MorphRect => ({
  x: (windowWidth - PROFILE_LOGO_SIZE) / 2,
  y: getProfileTop(inset),
  width: PROFILE_LOGO_SIZE,
  height: PROFILE_LOGO_SIZE,
  borderRadius: BORDER_RADIUS.xl,
});

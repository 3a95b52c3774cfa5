/** The proportions, corners and motion that everything shares that shows an offer, a ticket or its picture. */
import { DURATION_STANDARD, EASING_ENTRANCE } from '@/shared/ui/theme/motion';

/** Width to height of an offer's picture wherever it is shown small. */
export const OFFER_ASPECT_RATIO = 32 / 21;
/** Key of the theme's corner radii. */
export const OFFER_BORDER_RADIUS_KEY = 'xxl';

/** How far each further card of a stack shows beyond the one in front of it, the nearest first. */
export const LAYER_SPACINGS = [12, 9, 6] as const;
/** Each further card of a stack is this much narrower on both sides. */
export const EDGE_INSET = 5;
export const ANIM = { duration: DURATION_STANDARD, easing: EASING_ENTRANCE } as const;

/**
 * The timing of every animation in one place, so that the app moves as one thing.
 * Durations and delays are milliseconds, distances points.
 */
import { Easing, ReduceMotion } from 'react-native-reanimated';

export const DURATION_MICRO = 100;
export const DURATION_QUICK = 150;
export const DURATION_FAST = 200;
export const DURATION_STANDARD = 300;
export const DURATION_ENTRANCE = 400;
export const DURATION_LONG = 500;
export const DURATION_SINK = 360;
/** Between two sections of a staggered entrance. */
export const DURATION_STAGGER = 80;
export const DELAY_HERO_ENTRANCE = 100;
export const DELAY_CONTENT_BASE = 300;
export const DELAY_CELEBRATION = 150;

export const EASING_ENTRANCE = Easing.out(Easing.cubic);
export const EASING_EXIT = Easing.in(Easing.quad);
export const EASING_SYMMETRIC = Easing.inOut(Easing.quad);
export const EASING_LOOP = Easing.inOut(Easing.ease);
export const EASING_SETTLE = Easing.out(Easing.ease);
export const EASING_ACCORDION = Easing.bezier(0.25, 0.1, 0.25, 1);
export const EASING_GLOW = Easing.bezier(0.4, 0, 0.2, 1);

export const SCALE_SINK = 0.96;
export const SCALE_OVERSHOOT = 1.03;
export const SCALE_HERO_INITIAL = 1.08;
export const TRANSLATE_Y_ENTRANCE = 30;
/** On Android only a touch this near to the left edge may start the swipe back. */
export const SWIPE_BACK_EDGE_WIDTH = 40;

/** For motion that carries information: it runs also when the person asked for less motion. */
export const ESSENTIAL_MOTION = ReduceMotion.Never;

// Touch
export const SPRING_TAP = { damping: 8, stiffness: 500, mass: 0.4, overshootClamping: false } as const;
export const SPRING_TAP_SETTLE = { damping: 10, stiffness: 500, mass: 0.4 } as const;
export const SPRING_TOUCH_DISABLE = { damping: 20, stiffness: 300 } as const;

// Entrances
export const SPRING_ENTRANCE = { damping: 14, stiffness: 180, mass: 1 } as const;
export const SPRING_DAMP_ENTRANCE = { damping: 14, stiffness: 240, mass: 1.2 } as const;
export const SPRING_CONTENT = { damping: 18, stiffness: 200, mass: 1 } as const;
export const SPRING_CUSHIONED = { damping: 18, stiffness: 120, mass: 1.5 } as const;
export const SPRING_WEIGHTED = { damping: 22, stiffness: 80, mass: 1.8 } as const;
export const SPRING_BLOOM = { damping: 10, stiffness: 200, mass: 0.8 } as const;
export const SPRING_LOOSE = { damping: 6, stiffness: 80, mass: 1.2 } as const;

// Header, toolbar and tab bar
export const SPRING_CHROME_SHOW = { damping: 18, stiffness: 140, mass: 1.1 } as const;
export const SPRING_CHROME_HIDE = { damping: 22, stiffness: 180, mass: 1 } as const;
export const SPRING_TABBAR_SHOW = { damping: 18, stiffness: 200, mass: 1.2 } as const;
export const SPRING_TABBAR_HIDE = { damping: 24, stiffness: 240, mass: 0.85 } as const;
export const SPRING_SCROLL_SHOW = { damping: 20, stiffness: 180, mass: 0.9 } as const;

// Cards that fly between screens, and things that unfold
export const SPRING_MORPH_FORWARD = { damping: 20, stiffness: 190, mass: 1, overshootClamping: false } as const;
export const SPRING_MORPH_BACKWARD = { damping: 24, stiffness: 220, mass: 1, overshootClamping: false } as const;
export const SPRING_EXPAND = { damping: 18, stiffness: 180, mass: 1.2 } as const;
export const SPRING_COLLAPSE = { damping: 22, stiffness: 260, mass: 1, overshootClamping: true } as const;
export const SPRING_EXPAND_MODAL = { damping: 14, stiffness: 150, mass: 1 } as const;

// Controls and messages
export const SPRING_CHECKBOX = { damping: 30, stiffness: 50 } as const;
export const SPRING_RADIO = { damping: 14, stiffness: 220, mass: 0.6 } as const;
export const SPRING_ROTATE = { damping: 20, stiffness: 120, mass: 1.25 } as const;
export const SPRING_PILL = { damping: 16, stiffness: 180, mass: 1 } as const;
export const SPRING_HUD = { damping: 15, stiffness: 150 } as const;

import type { OwnColors } from './types';

export const ownColors: OwnColors & { forcedColorAdjust: string } = { forcedColorAdjust: 'none' };

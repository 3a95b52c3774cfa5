import type { HapticPattern } from '@/platform/haptics/types';
import { emitSystemEvent } from './bus';
import { Events } from './catalogue';

/** Lets a touch be felt, unless the person has switched that off. The reason tells followers of the event what for. */
export const feel = (type: HapticPattern = 'impactLight', reason?: string): void =>
  emitSystemEvent(Events.UI_HAPTIC_FEEDBACK, reason ? { type, reason } : { type });

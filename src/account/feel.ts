import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { HapticPattern } from '@/platform/haptics/types';

export const feel = (type: HapticPattern, reason: string): void =>
  emitSystemEvent(Events.UI_HAPTIC_FEEDBACK, { type, reason }, undefined, 'Account');

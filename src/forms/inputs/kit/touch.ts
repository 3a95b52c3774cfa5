/** What inputs without an entry have in common. */
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { HapticPattern } from '@/platform/haptics/types';
import type { InputHandle } from './contract';

/** They have nothing to type into, so the focus stays where it is. */
export const NO_FOCUS: Pick<InputHandle, 'focus' | 'blur' | 'isFocused'> = {
  focus: () => undefined,
  blur: () => undefined,
  isFocused: () => false,
};

/** Felt, unless the person has switched that off. */
export const feel = (type: HapticPattern = 'impactLight'): void =>
  emitSystemEvent(Events.UI_HAPTIC_FEEDBACK, { type }, undefined, 'FormInput');

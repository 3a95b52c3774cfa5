import type { InputProps } from '@/forms/inputs/kit/contract';
import { PickerModalContent } from './PickerModalContent';
import { type PickerSurface, usePickerSurface } from './usePickerSurface';

/** The picker modal for an input, with every kind of picker in it. */
export const usePickerModal = (owner: Pick<InputProps, 'onFocus' | 'onBlur'>): PickerSurface =>
  usePickerSurface(owner, PickerModalContent);

/** The select field of a form, which can open a wheel, too. */
import { memo } from 'react';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { PickerModalContent } from '@/forms/inputs/pickers/PickerModalContent';
import { SelectField } from './SelectField';

export const SelectInput = memo((props: InputProps) => <SelectField {...props} wheel={PickerModalContent} />);
SelectInput.displayName = 'SelectInput';

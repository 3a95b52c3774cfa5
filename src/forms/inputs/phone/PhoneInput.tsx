/** The phone number of a form. */
import { memo, useImperativeHandle, useRef } from 'react';
import { formatPhone } from '@/core/phone/mobileNumber';
import { DEFAULT_VALIDATE_RESULT, type InputProps } from '@/forms/inputs/kit/contract';
import { PickerModalContent } from '@/forms/inputs/pickers/PickerModalContent';
import { IntlTelInput, type PhoneExtras, type PhoneHandle } from './IntlTelInput';
import { phoneFacts } from './phoneFacts';

const EXTRAS: PhoneExtras = { loadUtils: async () => phoneFacts, wheel: PickerModalContent };

export const PhoneInput = memo(function PhoneInput({ ref, styles: parts, ...props }: InputProps) {
  const phone = useRef<PhoneHandle>(null);
  useImperativeHandle(ref, () => ({
    focus: () => phone.current?.focus(),
    blur: () => phone.current?.blur(),
    clear: () => phone.current?.clear(),
    isFocused: () => phone.current?.isFocused() ?? false,
    validate: () => phone.current?.validate() ?? DEFAULT_VALIDATE_RESULT,
    format: () => {
      const number = phone.current?.getFormattedNumber() ?? '';
      const { originalValue: _, ...formatted } = formatPhone({ number, country: phone.current?.getSelectedCountry() });
      return { ...formatted, originalValue: phone.current?.getValue() };
    },
    getValue: () => phone.current?.getValue() ?? '',
  }));
  const { inputContainer, inputText } = parts ?? {};
  return (
    <IntlTelInput
      {...props}
      ref={phone}
      extras={EXTRAS}
      styles={{
        countrySelector: [inputContainer, { flexGrow: 0, flexShrink: 0 }],
        inputContainer,
        inputText,
      }}
    />
  );
});
PhoneInput.displayName = 'PhoneInput';

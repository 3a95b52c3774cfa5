/** A time that is booked, out of those that are free: a line that opens the picker. */
import { useImperativeHandle } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { parseSlotValue } from '@/core/time/dateValues';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { PickerRow } from '../PickerRow';
import { usePickerModal } from '../usePickerModal';

const log = logger('SlotInput');

export function SlotInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, ...look } = rest;
  // These three are taken out because the modal gets two of them under other names; whatever else
  // is configured goes through unchanged.
  const { availability, config, disabled, ...shown } = rules.inputConfigs?.slotConfig ?? {};
  const { t } = useTranslation();
  const modal = usePickerModal(look);
  const isLocked = !editable || readOnly;

  // Reached by a press and by `focus` from the ref. The row's `disabled` doesn't cover the second,
  // so the lock is checked here too.
  const open = () => {
    if (isLocked) return;
    if (!availability) {
      log.warn('availability configuration is required');
      return;
    }
    const settings = {
      ...shown,
      availability,
      initialValue: parseSlotValue(value),
      slotConfig: config,
      slotDisabled: disabled,
    };
    // The form hears of a slot only when the modal confirms one, not while somebody looks through
    // the days.
    modal.open('slot', settings, (slot) => onChange?.(slot));
  };
  const { formattedValue: text } = formatValue(value, 'slot', rules.inputConfigs);

  // Without a list of dependencies the handle is made anew on each render, so `getValue`,
  // `validate` and `format` see the value of the last one.
  useImperativeHandle(ref, () => ({
    focus: open,
    blur: modal.close,
    isFocused: modal.isOpen,
    clear: () => onChange?.(null),
    validate: () => validateInput(value, rules),
    // An empty value is `undefined` here, but `null` from `getValue`.
    format: () => ({ formattedValue: text, originalValue: value ?? undefined }),
    getValue: () => value ?? null,
  }));
  return (
    <PickerRow
      {...look}
      text={text}
      name={t('form.timeSlot', { value: text || look.placeholder || '' })}
      hint={t('form.opensTimeSlots')}
      disabled={isLocked}
      onPress={open}
    />
  );
}
SlotInput.displayName = 'SlotInput';

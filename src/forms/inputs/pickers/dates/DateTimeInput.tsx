/** A day, a time or both: a line that opens the picker. */
import { useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { listTexts } from '@/core/i18n/translate';
import { type DateValueType, formatDateTimeDisplay, isValidDate, parseValueToDate } from '@/core/time/dateValues';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { PickerRow } from '../PickerRow';
import { usePickerModal } from '../usePickerModal';
import { boundsOf, firstShown, type StoredKind, storedMoment } from './dateTimeBounds';
import { clampDateToRange } from './moments';

interface DateTimeInputProps extends InputProps {
  /** How a date is stored; a schema of type "object" says so, too. */
  readonly valueType?: StoredKind;
}

const MOMENTS: readonly DateValueType[] = ['date', 'time', 'datetime'];

export function DateTimeInput({ ref, valueType, ...props }: DateTimeInputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, ...look } = rest;
  const type = MOMENTS.find((moment) => moment === rules.type) ?? 'date';
  const { dateTimeConfig: config = {} } = rules.inputConfigs ?? {};
  const label = useFieldContext()?.label ?? look.accessibilityLabel;
  const modal = usePickerModal(look);
  const isLocked = !editable || readOnly;

  const latest = useRef({ value, onChange });
  useLayoutEffect(() => {
    latest.current = { value, onChange };
  });

  const open = () => {
    if (isLocked) return;
    const bounds = boundsOf(config, rules.schema);
    const kind = valueType ?? (rules.schema?.type === 'object' ? 'object' : 'string');
    const shown = parseValueToDate(latest.current.value) ?? firstShown(rules.schema);
    const settings = {
      ...bounds,
      title: label,
      initialValue: clampDateToRange(shown, bounds.min, bounds.max),
      mode: type === 'time' ? 'wheel' : (config.displayMode ?? 'wheel'),
      minuteInterval: config.timeInterval,
    };
    modal.open(type, settings, (date) => {
      if (!isValidDate(date)) return;
      latest.current.onChange?.(storedMoment(date, type, { kind, timeStamp: config.timeStamp }));
    });
  };

  useImperativeHandle(ref, () => ({
    focus: open,
    blur: modal.close,
    isFocused: modal.isOpen,
    clear: () => onChange?.(null),
    validate: () => validateInput(value, rules),
    format: () => formatValue(value, type, rules.inputConfigs),
    getValue: () => value ?? null,
  }));

  const text = formatDateTimeDisplay(value, type, { displayFormat: config.displayFormat });
  return (
    <PickerRow
      {...look}
      text={text}
      name={listTexts(label, text || look.placeholder)}
      disabled={isLocked}
      onPress={open}
    />
  );
}
DateTimeInput.displayName = 'DateTimeInput';

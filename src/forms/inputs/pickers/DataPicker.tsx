/** One of any records, on a wheel; tells which fields of theirs are shown. */
import { useMemo } from 'react';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { isObject } from '@/core/util/objects';
import { iconOf } from '../select/iconOf';
import { Wheel, type WheelItem, WheelRow } from './Wheel';

interface DataPickerProps {
  readonly data: readonly unknown[];
  readonly value?: unknown;
  readonly onChange: (value: unknown) => void;
  readonly labelKey?: string;
  readonly valueKey?: string;
  readonly iconKey?: string;
  readonly disabled?: boolean;
  readonly name?: string;
  readonly style?: { readonly container?: StyleProp<ViewStyle>; readonly headerText?: StyleProp<TextStyle> };
  readonly onSpinningChange?: (isSpinning: boolean) => void;
}

export function DataPicker({
  data,
  value,
  onChange,
  labelKey = 'label',
  valueKey = 'value',
  iconKey = 'icon',
  disabled = false,
  name,
  style,
  onSpinningChange,
}: DataPickerProps) {
  const items = useMemo(
    () =>
      data.filter(isObject).map(
        (item): WheelItem<unknown> => ({
          value: item[valueKey],
          label: String(item[labelKey] ?? ''),
          icon: iconOf(item[iconKey]),
        }),
      ),
    [data, labelKey, valueKey, iconKey],
  );
  return (
    <WheelRow disabled={disabled} style={style?.container}>
      <Wheel {...{ items, value, onChange, onSpinningChange, disabled, name }} textStyle={style?.headerText} />
    </WheelRow>
  );
}

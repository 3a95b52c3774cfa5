/** How many of each of several options. */
import { useImperativeHandle } from 'react';
import { isObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import type { QuantityOption } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { OptionItem } from '@/forms/inputs/options/OptionItem';
import { OptionsBox, optionParts } from '@/forms/inputs/options/OptionsBox';
import { pictureOf } from '@/forms/inputs/options/optionLook';
import { keyOfOption, useOptions } from '@/forms/inputs/options/useOptions';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { StepperControls } from './StepperControls';

interface Entry {
  readonly option: unknown;
  readonly quantity: number;
}

/** A single entry counts as a list of one. */
function entriesOf(value: unknown): readonly Entry[] {
  const list: readonly unknown[] = Array.isArray(value) ? value : [value];
  return list.flatMap((entry) =>
    isObject(entry) && typeof entry.quantity === 'number' ? [{ option: entry.option, quantity: entry.quantity }] : [],
  );
}

export function QuantityListInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts } = rest;
  const { quantityListConfig: config = {} } = rules.inputConfigs ?? {};
  const { direction, optionLayout = 'auto', stepperConfig = {}, color = 'info' } = config;
  const isVertical = optionLayout === 'vertical' || (optionLayout === 'auto' && direction === 'carousel');
  const { quantityDisplay = 'option', quantityPosition = isVertical ? 'rightCorner' : 'imageRightCorner' } = config;
  const { stepSize = 1, textPosition = 'center', minusIcon, plusIcon } = stepperConfig;
  const options = useOptions(config.options);
  const translateLabel = useLabelTranslator();
  const label = useFieldContext()?.label;
  const entries = entriesOf(value);
  const total = entries.reduce((sum, { quantity }) => sum + quantity, 0);
  const most = rules.maxLength ?? Number.POSITIVE_INFINITY;
  const isLocked = !editable || readOnly;

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.([]);
    },
    validate: () => validateInput(entries, rules),
    format: () => ({
      formattedValue: formatFieldValue('quantityList', entries, { ...rules, translateLabel }),
      originalValue: entries,
    }),
    getValue: () => entries,
  }));

  const quantityOf = (option: QuantityOption): number =>
    entries.find((entry) => isSameValue(entry.option, option.value))?.quantity ?? 0;
  const capOf = (option: QuantityOption): number =>
    option.maxQuantity ?? config.maxPerOption ?? Number.POSITIVE_INFINITY;
  const change = (option: QuantityOption, distance: number) => () => {
    if (isLocked) return;
    const before = quantityOf(option);
    const wanted = Math.max(before + distance, 0);
    const quantity = distance > 0 ? Math.min(wanted, capOf(option)) : wanted;
    if (distance > 0 && total - before + quantity > most) return;
    const next = { option: option.value, quantity };
    const isOwn = (entry: Entry) => isSameValue(entry.option, option.value);
    const changed = entries.some(isOwn) ? entries.map((entry) => (isOwn(entry) ? next : entry)) : [...entries, next];
    onChange?.(changed.filter((entry) => entry.quantity > 0));
  };

  const isOnPicture = quantityPosition === 'imageLeftCorner' || quantityPosition === 'imageRightCorner';
  const badgeStyle = [parts?.quantityBadge, /corner/i.test(quantityPosition) && parts?.quantityBadgeCorner];
  const itemLayout = direction === 'carousel' ? 'card' : isVertical ? 'column' : 'row';
  return (
    <OptionsBox {...{ direction, readOnly, label, styles: parts }}>
      {options.map((option, index) => {
        const quantity = quantityOf(option);
        const disabled = !editable || Boolean(option.disabled);
        const isBlocked = disabled || Boolean(option.unavailable);
        // Without a picture to sit on there is no badge, and the number stands between the buttons.
        const hasBadge = quantityDisplay === 'option' && (!isOnPicture || pictureOf(option) !== undefined);
        return (
          <OptionItem
            key={keyOfOption(option, index)}
            {...{ option, itemLayout, disabled }}
            unavailable={option.unavailable}
            selected={quantity > 0}
            color={quantity > 0 ? color : undefined}
            indicator={
              hasBadge && quantity > 0 ? (
                <OrvikBadge
                  {...{ color, isOnPicture }}
                  content={quantity}
                  size="sm"
                  style={badgeStyle}
                  textStyle={parts?.quantityBadgeText}
                />
              ) : undefined
            }
            indicatorPosition={quantityPosition}
            inputTextStyle={parts?.inputText}
            styles={optionParts(parts)}
          >
            <StepperControls
              value={quantity}
              name={option.label}
              isPieces
              onDecrement={change(option, -stepSize)}
              onIncrement={change(option, stepSize)}
              decrementDisabled={isBlocked || quantity <= 0}
              incrementDisabled={isBlocked || total >= most || quantity >= capOf(option)}
              textColor={isBlocked ? 'disabled' : 'primary'}
              textPosition={hasBadge ? 'none' : textPosition}
              {...{ minusIcon, plusIcon }}
              style={parts?.stepper}
              decrementButtonStyle={parts?.stepperDecrementButton}
              incrementButtonStyle={parts?.stepperIncrementButton}
              valueStyle={parts?.stepperValue}
            />
          </OptionItem>
        );
      })}
    </OptionsBox>
  );
}
QuantityListInput.displayName = 'QuantityListInput';

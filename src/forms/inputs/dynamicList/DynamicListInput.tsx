/** Options that are chosen several times, each time with choices of its own, such as the parts of a bundle. */
import { useEffect, useImperativeHandle, useRef } from 'react';
import { isSameValue } from '@/core/util/sameValue';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { OptionItem } from '@/forms/inputs/options/OptionItem';
import { OptionsBox, optionParts } from '@/forms/inputs/options/OptionsBox';
import { useOptions } from '@/forms/inputs/options/useOptions';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { getConfigSummary } from '@/forms/values/listSummaries';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { fullWidthParts, MovingCard, useArrivals } from './cardBox';
import { groupsOf, type Instance } from './instances';
import { isConfigurable, type ListOption, useInstances } from './useInstances';

interface Card {
  readonly key: string;
  readonly option: ListOption;
  readonly instance?: Instance;
  readonly count: number;
  /** Was chosen before, and waits to be confirmed. */
  readonly isPending?: boolean;
}

export function DynamicListInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts } = rest;
  const { dynamicListConfig: config = {} } = rules.inputConfigs ?? {};
  const { direction = 'carousel', optionLayout, autoOpenFirst = false, fullWidthSingle = false } = config;
  const { maxLength } = rules;
  const isLocked = !editable || readOnly;
  const options = useOptions(config.options);
  const translateLabel = useLabelTranslator();
  const label = useFieldContext()?.label;
  const theme = useTheme();
  const list = useInstances({ value, onChange, config, maxLength, isLocked });

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.([]);
    },
    validate: () => validateInput(list.instances, rules),
    format: () => ({
      formattedValue: formatFieldValue('dynamicList', list.instances, { ...rules, translateLabel }),
      originalValue: list.instances,
    }),
    getValue: () => list.instances,
  }));

  const isSettled = useRef(false);
  useEffect(() => {
    const [only] = options;
    if (isSettled.current || !autoOpenFirst || isLocked || options.length !== 1 || !only) return;
    isSettled.current = true;
    if (list.own(only).length === 0 && isConfigurable(only) && config.onConfigureNested) void list.add(only);
  });

  const cardsOf = (option: ListOption): readonly Card[] => {
    const own = list.own(option);
    const name = JSON.stringify(option.value);
    const plain = { key: `option-${name}`, option, count: own.length };
    if (!isConfigurable(option)) return [plain];
    const waiting = list.pending.filter((instance) => isSameValue(instance.option, option.value));
    if (own.length + waiting.length === 0) return [plain];
    return [
      ...groupsOf(own).map((group, index) => ({
        // The first one takes the option's own card, and with it the focus of whoever configured it.
        key: index === 0 ? plain.key : `group-${group[0].id}`,
        option,
        instance: group[0],
        count: group.length,
      })),
      ...groupsOf(waiting).map(([instance]) => ({
        key: `pending-${instance.id}`,
        option,
        instance,
        count: 0,
        isPending: true,
      })),
    ];
  };

  const press = ({ option, instance, count, isPending }: Card) => {
    if (instance) return isPending ? list.restore(option, instance) : list.edit(option, instance);
    // A press more than there may be takes one away again.
    const isMoving = maxLength === 1 && count === 0;
    if (!isConfigurable(option) && !list.canAdd(option) && !isMoving) return list.removeLast(option);
    return list.add(option);
  };
  const longPress = ({ instance, option, isPending }: Card) => {
    const shown = instance ?? list.own(option)[0];
    if (shown) (isPending ? list.dropPending : list.removeGroup)(shown);
  };

  const arrived = useArrivals(list.instances);
  const isAlone = direction === 'carousel' && fullWidthSingle && options.length === 1;
  const optionStyles = isAlone ? { ...optionParts(parts), ...fullWidthParts(theme, parts) } : optionParts(parts);
  const itemLayout = direction === 'carousel' ? 'card' : optionLayout === 'vertical' ? 'column' : 'row';
  return (
    <OptionsBox {...{ readOnly, label, styles: parts }} direction={isAlone ? 'vertical' : direction}>
      {options.flatMap(cardsOf).map((card) => {
        const { key, option, instance, count, isPending = false } = card;
        const summary = getConfigSummary(instance?.config, option.nested?.fields, translateLabel);
        const isOut = !list.canAdd(option) && (isPending || (!instance && count === 0 && maxLength !== 1));
        const selected = !isPending && count > 0;
        return (
          <OptionItem
            key={key}
            option={summary ? { ...option, sublabel: summary } : option}
            {...{ itemLayout, selected }}
            role={isConfigurable(option) ? 'button' : 'checkbox'}
            disabled={!editable || Boolean(option.disabled) || isOut}
            unavailable={option.unavailable}
            onPress={() => void press(card)}
            onLongPress={() => longPress(card)}
            indicator={count > 0 ? <OrvikBadge content={count} color="info" size="sm" /> : undefined}
            indicatorPosition="rightCorner"
            inputTextStyle={parts?.inputText}
            styles={optionStyles}
            renderBox={(box) => <MovingCard {...box} isArriving={instance && arrived.has(instance.id)} />}
          />
        );
      })}
    </OptionsBox>
  );
}
DynamicListInput.displayName = 'DynamicListInput';

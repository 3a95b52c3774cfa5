/** Shows one chosen item and opens the choice of another; its value is the item's, never the item. */
import { memo, useEffect, useImperativeHandle, useMemo } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isFilled, type PlainObject } from '@/core/util/objects';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import type { PickerContent } from '@/forms/inputs/pickers/usePickerSurface';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { resolveSelectConfig } from './dataSources';
import { iconOf } from './iconOf';
import { fieldText, labelField, valueField } from './listItems';
import { PageSheet } from './PageSheet';
import { useChooser } from './useChooser';

interface SelectFieldProps extends InputProps {
  /** What the wheel for a few items is drawn with; without it they come as a list. */
  readonly wheel?: PickerContent;
}

/**
 * Finds the item that belongs to the value, shows it in a row that can be pressed, and leaves the
 * opening to useChooser. It stores no value: a choice goes out through onChange and shows only
 * once the owner passes it back as value.
 */
export const SelectField = memo(function SelectField({ ref, wheel, ...props }: SelectFieldProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, onFocus, onBlur, editable = true, readOnly = false, styles: parts, placeholder } = rest;
  const given = rules.inputConfigs?.selectConfig;
  // Resolving builds a new object and may ask a data source for its items, so it is done again
  // only when the settings are another object. A source registered after that is not noticed until
  // then.
  const config = useMemo(() => resolveSelectConfig(given), [given]);
  const items = config.data ?? [];
  const { t } = useTranslation();
  const translateLabel = useLabelTranslator();
  const { colors } = useTheme();
  const field = useFieldContext();
  const label = rest.accessibilityLabel ?? field?.label ?? t('form.select');
  const chooser = useChooser({ onFocus, onBlur }, wheel);

  const itemValue = (item: PlainObject) => item[valueField(config)];
  const [only] = items;
  // A required field with a single item leaves nothing to choose, so it fills itself in below and
  // can't be opened.
  const isOnlyChoice = items.length === 1 && rules.required === true;
  const canOpen = editable && !readOnly && items.length > 0 && !isOnlyChoice;

  // Undefined means there is nothing to fill in. With the one item { value: 7 } and no value yet,
  // this is 7 and the effect reports it; once the owner passes 7 back, it is undefined again and
  // the effect stays quiet.
  const forced = isOnlyChoice && only && !isFilled(value) ? itemValue(only) : undefined;
  useEffect(() => {
    if (forced !== undefined) onChange?.(forced);
  }, [forced, onChange]);

  // Compared strictly, so the text '2' doesn't find an item whose value is 2. The check for a
  // filled value comes first, since an empty one could otherwise match an item that lacks the
  // value field. A value that no item has leaves this undefined, and the placeholder is shown.
  const chosen = isFilled(value) ? items.find((item) => itemValue(item) === value) : undefined;
  // The check is repeated here because focus on the handle gets here without passing the disabled
  // Pressable.
  const open = () => {
    if (!canOpen) return;
    // A value that none of the items has is passed on as undefined, so the chooser starts as if
    // nothing were chosen.
    chooser.open({
      config,
      label,
      value: chosen && value,
      listItemStyles: { row: parts?.listItem },
      onChoose: (next) => onChange?.(next),
    });
  };

  // Has no dependency list, so the handle is renewed whenever the field renders and its methods
  // see the current value, items and open state.
  useImperativeHandle(ref, () => ({
    focus: open,
    blur: chooser.close,
    isFocused: () => chooser.isOpen,
    isClearable: () => canOpen,
    clear: () => onChange?.(null),
    validate: () => validateInput(value, rules),
    format: () => ({
      formattedValue: formatFieldValue('select', value, { ...rules, translateLabel }),
      originalValue: value ?? undefined,
    }),
    // An unset value is read as null here, the same as clear reports, whereas format gives
    // undefined for both.
    getValue: () => value ?? null,
  }));

  // The placeholder goes through the translator as well, just like the text of an item.
  const { text, icon } = chosen ? look(chosen, config) : { text: placeholder, icon: undefined };
  const shown = translateLabel(text);
  // What a screen reader is told is chosen. When an item shows as an icon alone, its text is
  // empty, and the name falls back to the item's label.
  const name = chosen && (shown || translateLabel(fieldText(chosen, labelField(config))));
  const color = StyleSheet.flatten(parts?.inputText)?.color ?? colors.text.primary;
  return (
    <>
      <Pressable
        testID={rest.testID}
        accessibilityRole="button"
        accessibilityLabel={listTexts(label, name)}
        accessibilityHint={rest.accessibilityHint}
        aria-expanded={chooser.isOpen}
        {...{ 'aria-describedby': rest['aria-describedby'] }}
        disabled={!canOpen}
        onPress={open}
        style={[styles.row, parts?.inputContainer]}
      >
        {icon ? <OrvikIcon {...icon} accessible={false} aria-hidden style={parts?.inputText} /> : null}
        <OrvikText
          numberOfLines={1}
          style={[styles.text, parts?.inputText, { color: chosen ? color : colors.text.tertiary }]}
        >
          {shown}
        </OrvikText>
        {canOpen && config.showSelectIcon !== false ? (
          <OrvikIcon
            name={chooser.isOpen ? 'keyboard_arrow_up' : 'keyboard_arrow_down'}
            type="material"
            accessible={false}
            aria-hidden
            style={[{ color }, parts?.selectIcon]}
          />
        ) : null}
      </Pressable>
      {chooser.page ? <PageSheet {...chooser.page} /> : null}
    </>
  );
});
SelectField.displayName = 'SelectField';

/** How the closed field shows an item. */
function look(item: PlainObject, config: SelectConfig) {
  // A formatter comes first and gives text without an icon. Without a path, the label and the
  // item's usual icon are shown. With a path, one field serves as both: a text or number there
  // becomes the text, while an object such as { name: 'star' } gives empty text and the icon.
  const { formatter, path } = config.inputMapping ?? {};
  if (formatter) return { text: formatter(item) };
  if (!path)
    return { text: fieldText(item, labelField(config)), icon: iconOf(item[config.itemMapping?.icon ?? 'icon']) };
  return { text: fieldText(item, path), icon: iconOf(item[path]) };
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 },
  text: { flexGrow: 1, flexShrink: 1 },
});

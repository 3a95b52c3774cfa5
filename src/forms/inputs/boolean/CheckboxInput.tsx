/** One box to tick, whose label may hold links. */

import { useImperativeHandle } from 'react';
import { StyleSheet } from 'react-native';
import { logger } from '@/core/log/logger';
import { isRemoteUrl } from '@/core/util/url';
import { LinkedLabel } from '@/forms/inputs/agreement/LinkedLabel';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { withoutColor } from '@/forms/inputs/options/OptionItem';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { links } from '@/platform/links';
import { pageAddress } from '@/shared/ui/browser/pageAddress';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { useBrandMasterId } from '@/shared/ui/theme/ThemeProvider';
import { TickRow } from './TickRow';

const log = logger('CheckboxInput');

async function openLink(written: string, title: string, brandMasterId?: string): Promise<void> {
  const url = pageAddress(written);
  if (isRemoteUrl(url)) return showBrowser({ url, title, brandMasterId });
  try {
    if (await links.canOpen(url)) await links.open(url);
  } catch {
    // The failure's own message can hold the address.
    log.error('Failed to open URL');
  }
}

export function CheckboxInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = !editable, styles: parts } = rest;
  const { checkboxConfig: config = {} } = rules.inputConfigs ?? {};
  const { labelClickable = true, labelLinks = [], url } = config;
  const translateLabel = useLabelTranslator();
  const label = translateLabel(config.label);
  const brandMasterId = useBrandMasterId() ?? undefined;
  const isTicked = Boolean(value);
  const isLocked = !editable || readOnly;

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.(null);
    },
    validate: () => validateInput(value ?? false, rules),
    format: () => ({ ...formatValue(value, 'checkbox'), originalValue: value ?? undefined }),
    getValue: () => value ?? null,
  }));

  const toggle = () => {
    if (!isLocked) onChange?.(!isTicked);
  };
  const named = labelLinks.map((link) => {
    const text = translateLabel(link.text || link.key) || link.key;
    const address = link.url;
    return { ...link, text, onPress: address ? () => void openLink(address, text, brandMasterId) : undefined };
  });
  const text: Pick<OrvikTextProps, 'color' | 'style'> = {
    color: !editable ? 'disabled' : isTicked ? 'primary' : 'secondary',
    style: [styles.label, withoutColor(parts?.inputText), parts?.label],
  };
  return (
    <TickRow
      isTicked={isTicked}
      disabled={!editable}
      isLocked={isLocked}
      name={
        named.reduce((name, link) => name.replaceAll(`{{${link.key}}}`, link.text), label) || props.accessibilityLabel
      }
      labelPosition={config.labelPosition}
      label={
        named.length > 0 ? (
          <LinkedLabel {...text} template={label} links={named} disabled={!editable} />
        ) : label ? (
          // The box says the same.
          <OrvikText {...text} aria-hidden onPress={labelClickable && !url && !isLocked ? toggle : undefined}>
            {label}
          </OrvikText>
        ) : null
      }
      onPress={toggle}
      styles={parts}
    />
  );
}
CheckboxInput.displayName = 'CheckboxInput';

const styles = StyleSheet.create({ label: { flexShrink: 1 } });

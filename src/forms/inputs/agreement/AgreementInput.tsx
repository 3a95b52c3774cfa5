/**
 * Somebody's consent to a document on the web. Either a line that opens the document, to be read
 * and agreed to there, or a box to tick whose label links to it. A form that is submitted asks for
 * whatever is missing.
 */

import { useEffect, useImperativeHandle } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useFormScope } from '@/forms/form/formScope';
import { useFormSettings } from '@/forms/form/formSettings';
import { TickRow } from '@/forms/inputs/boolean/TickRow';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { withoutColor } from '@/forms/inputs/options/OptionItem';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { pageAddress } from '@/shared/ui/browser/pageAddress';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { useBrandMasterId, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { LinkedLabel } from './LinkedLabel';
import { useAgreementRequest } from './useAgreementRequest';

export function AgreementInput({
  ref,
  value,
  onChange,
  name,
  type,
  required,
  schema,
  editable = true,
  readOnly = false,
  inputConfigs,
  styles: parts,
}: InputProps) {
  const { agreementConfig: config = {} } = inputConfigs ?? {};
  const { url, mustRead, showShare, showOpenInBrowser } = config;
  const isCheckbox = config.displayMode === 'checkbox';
  const translateLabel = useLabelTranslator();
  const label = translateLabel(config.label);
  const linkText = translateLabel(config.urlLink?.text);
  const title = (isCheckbox && linkText) || label;
  const brandMasterId = useBrandMasterId() ?? undefined;
  const isAgreed = value === true;
  const isLocked = !editable || readOnly;

  const requestAgreement = useAgreementRequest({
    name,
    isAgreed,
    onAgree: () => onChange?.(true),
    url,
    title,
    brandMasterId,
    toolbar: {
      agreeText: translateLabel(config.agreeText),
      cancelText: translateLabel(config.cancelText),
      showShare,
      showOpenInBrowser,
      mustRead,
    },
  });

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => onChange?.(false),
    validate: () => validateInput(value, { type, name, required, schema }),
    format: () => ({ ...formatValue(value, 'agreement'), originalValue: value ?? undefined }),
    getValue: () => value ?? null,
  }));

  const registry = useFormScope()?.agreementRegistry;
  useEffect(() => {
    if (!name || !registry) return;
    registry.registerAgreement(name, { requestAgreement });
    return () => registry.unregisterAgreement(name);
  }, [name, registry, requestAgreement]);

  if (!isCheckbox) {
    return (
      <InlineAgreement
        {...{ label, isAgreed, isLocked, requestAgreement }}
        agreeText={translateLabel(config.agreeText)}
        submitsOnAgree={config.autoSubmitOnAgree}
        styles={parts}
      />
    );
  }

  const openDocument = () => {
    if (url && !isLocked) showBrowser({ url: pageAddress(url), title, brandMasterId });
  };
  const text: Pick<OrvikTextProps, 'color' | 'style'> = {
    color: isLocked ? 'disabled' : isAgreed ? 'primary' : 'secondary',
    style: [styles.label, withoutColor(parts?.inputText), parts?.label],
  };
  const link =
    config.urlLink?.key && linkText ? { key: config.urlLink.key, text: linkText, onPress: openDocument } : null;
  return (
    <TickRow
      isTicked={isAgreed}
      disabled={isLocked}
      isLocked={isLocked}
      name={link ? label.replace(`{{${link.key}}}`, link.text) : label}
      labelPosition={config.labelPosition}
      label={
        link ? (
          <LinkedLabel {...text} template={label} links={[link]} disabled={isLocked} />
        ) : (
          <OrvikText
            {...text}
            onPress={url && !isLocked ? openDocument : undefined}
            accessibilityRole={url ? 'link' : undefined}
          >
            {label}
          </OrvikText>
        )
      }
      onPress={() => onChange?.(!isAgreed)}
      styles={parts}
    />
  );
}
AgreementInput.displayName = 'AgreementInput';

interface InlineProps extends Pick<InputProps, 'styles'> {
  readonly label: string;
  readonly isAgreed: boolean;
  readonly isLocked: boolean;
  readonly agreeText: string;
  readonly submitsOnAgree?: boolean;
  readonly requestAgreement: () => Promise<boolean>;
}

function InlineAgreement({
  label,
  isAgreed,
  isLocked,
  agreeText,
  submitsOnAgree = false,
  requestAgreement,
  styles: parts,
}: InlineProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { submit, getSubmitHandler } = useFormSettings();
  const status = isAgreed ? agreeText || t('buttons.agree') : t('buttons.disagree');

  const ask = async () => {
    const wasAgreed = isAgreed;
    if (!(await requestAgreement()) || wasAgreed || !submitsOnAgree) return;
    const result = await submit?.();
    if (result?.success) await getSubmitHandler?.()?.(result.data);
  };
  return (
    <Pressable
      role="button"
      accessibilityHint={t('form.opensAgreement')}
      disabled={isLocked}
      onPress={ask}
      style={[styles.line, { gap: spacing.md, minHeight: size.minHeight }, parts?.inputContainer]}
    >
      <OrvikText numberOfLines={1} style={[styles.label, parts?.inputText, parts?.label]}>
        {label}
      </OrvikText>
      <OrvikText numberOfLines={1} style={parts?.inputText}>
        {status}
      </OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  label: { flexShrink: 1 },
  line: { flexGrow: 1, flexShrink: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});

/**
 * A card's number together with the code that it came from. Typing changes the number alone, a
 * scan replaces both.
 *
 * After a scan, here or from a photo of the card, a tick shows for a moment where afterwards a sign
 * stands for the code; behind that are copying and removing it.
 */
import { memo, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { isValidNumber } from '@/core/barcodes/extraction';
import { isHiddenLongBarcode } from '@/core/barcodes/values';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getField, getText, isObject } from '@/core/util/objects';
import type { CustomCheck, InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { toCardNumber } from '@/forms/scannedCardNumber';
import { validateInput } from '@/forms/validation/validateInput';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { copyWithToast } from '@/shared/ui/overlays/toasts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FramedEntry } from './FramedEntry';
import { ScanButton, scanCode } from './scanning';

const TICK_MS = 1500;

export const CardNumberInput = memo(function CardNumberInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts, testID, showClearButton, ...entry } = rest;
  const {
    prefix,
    suffix: _suffix,
    suffixPosition: _position,
    onClear: _clear,
    clearable: _clearable,
    ...typed
  } = entry;
  const config = rules.inputConfigs?.cardNumberConfig;
  const { spacing } = useTheme();
  const input = useRef<TextInput>(null);
  const isLocked = !editable || readOnly;

  const known = isObject(value) ? value : {};
  const [number = '', barcode = '', barcodeType] = ['number', 'barcode', 'barcodeType'].map((key) =>
    getText(known, key),
  );
  const text = isHiddenLongBarcode(number, barcode, barcodeType) ? '' : number;
  const latest = useRef({ known, onChange });
  useEffect(() => {
    latest.current = { known, onChange };
  });
  const change = (changed: object) => latest.current.onChange?.({ ...latest.current.known, ...changed });
  const tick = useTick(barcode, getField(known, 'scan', 'flag') === true);

  const check: CustomCheck = (_, standard) => {
    if (number && config?.numberPatterns?.length && !isValidNumber(number, config.numberPatterns)) {
      return { isValid: true, severity: 'warning', message: 'i18n:cardEdit.cardNumberInvalid' };
    }
    return rules.validate?.(value ?? null, standard);
  };
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => input.current?.isFocused() ?? false,
    clear: () => onChange?.(null),
    validate: () => validateInput(value, { ...rules, validate: check }),
    format: () => ({ formattedValue: text, originalValue: value ?? undefined }),
    getValue: () => value ?? null,
  }));

  const scan = async () => {
    const code = await scanCode({ preferredTypes: config?.barcodeTypes });
    if (!code) return;
    const scanned = toCardNumber(code, config);
    tick.start(scanned.barcode);
    latest.current.onChange?.({ ...scanned });
  };
  const removeBarcode = () => {
    const { barcode: _barcode, barcodeType: _type, scan: _scan, ...kept } = latest.current.known;
    latest.current.onChange?.(kept);
  };

  const suffix = (
    <View style={[styles.row, { gap: spacing.sm, marginLeft: spacing.xs }]}>
      {barcode && tick.isShown ? (
        <SelectMark type="circleCheck" isSelected animateOnMount animationDuration={300} size="title2" />
      ) : null}
      {barcode && !tick.isShown ? (
        <CodeButton {...{ number, barcode, barcodeType, testID }} onRemove={isLocked ? undefined : removeBarcode} />
      ) : null}
      {readOnly ? null : <ScanButton onPress={scan} disabled={!editable} testID={testID && `${testID}-scan`} />}
    </View>
  );
  return (
    <FramedEntry
      autoCapitalize="characters"
      {...typed}
      ref={input}
      value={text}
      onChangeText={(next) => change({ number: next })}
      frame={{
        prefix,
        suffix,
        editable,
        readOnly,
        testID,
        styles: parts,
        showClearButton,
        onClear: () => change({ number: '' }),
      }}
    />
  );
});
CardNumberInput.displayName = 'CardNumberInput';

interface CodeButtonProps {
  readonly number: string;
  readonly barcode: string;
  readonly barcodeType?: string;
  /** Absent while the field may not be changed. */
  readonly onRemove?: () => void;
  readonly testID?: string;
}

/** Stands for the code behind a number; it can be copied and removed. */
function CodeButton({ number, barcode, barcodeType, onRemove, testID }: CodeButtonProps) {
  const { t } = useTranslation();
  const open = () => {
    const copies =
      number && number !== barcode
        ? [
            { label: t('cardEdit.copyNumber'), onPress: () => void copyWithToast(number) },
            { label: t('cardEdit.copyBarcode'), onPress: () => void copyWithToast(barcode) },
          ]
        : [{ label: t('buttons.copy'), onPress: () => void copyWithToast(barcode) }];
    const removal = { label: t('buttons.clear'), isDestructive: true, onPress: onRemove };
    showActionSheet({
      title: barcode,
      options: onRemove ? [...copies, removal] : copies,
    });
  };
  return (
    <IconButton
      variant="clear"
      size={32}
      icon={{ name: /^QR_?CODE$/i.test(barcodeType ?? '') ? 'qrcode' : 'barcode', size: 'title2' }}
      accessibilityLabel={t('cardEdit.barcode')}
      onPress={open}
      testID={testID && `${testID}-barcode`}
    />
  );
}

/** The tick after a scan. A code that comes with `isScanned` from elsewhere is heard, too. */
function useTick(barcode: string, isScanned: boolean) {
  const [run, setRun] = useState(0);
  const known = useRef(barcode);

  useEffect(() => {
    if (known.current === barcode) return;
    known.current = barcode;
    if (!barcode || !isScanned) return setRun(0);
    emitSystemEvent(Events.UI_PLAY_SOUND, { sound: 'scan', reason: 'card_number_external_barcode_detected' });
    setRun((before) => before + 1);
  }, [barcode, isScanned]);

  useEffect(() => {
    if (run === 0) return;
    const timer = setTimeout(() => setRun(0), TICK_MS);
    return () => clearTimeout(timer);
  }, [run]);

  const start = (scanned: string) => {
    known.current = scanned;
    setRun((before) => before + 1);
  };
  return { isShown: run > 0, start };
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' } });

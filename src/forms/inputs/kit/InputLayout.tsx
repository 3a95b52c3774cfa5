/**
 * The frame of an entry: one row with what stands before and after it and the button that empties
 * it, and room for more below.
 */
import { isValidElement, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FrameProps, InputStyles, StylePart } from './contract';
import { useFieldContext } from './fieldContext';
import { InputAddon } from './InputAddon';

const FALLBACK_FONT_SIZE = 16;
/** The clear button against the entry's text: its cross, and its width against that. */
const CLEAR = { icon: 0.8, diameter: 1.8 };

/** Browsers take the focus from the entry before a press counts; without it the button would be gone by then. */
const LEAVES_FOCUS = { onMouseDown: (event: { preventDefault(): void }) => event.preventDefault() };

interface ClearButtonProps {
  readonly onPress: () => void;
  /** For the keyboard, too. Where it is only there while the entry has the focus, it can't take it. */
  readonly isReachable?: boolean;
  readonly iconFontSize: number;
  readonly style?: StylePart;
  readonly testID?: string;
}

export function ClearButton({ onPress, isReachable = false, iconFontSize, style, testID }: ClearButtonProps) {
  const { t } = useTranslation();
  const { neutral } = useTheme().colors;
  const name = useFieldContext()?.label;
  return (
    <View {...LEAVES_FOCUS}>
      <CloseButton
        variant="clear"
        icon={{ size: iconFontSize }}
        size={iconFontSize * CLEAR.diameter}
        accessibilityLabel={listTexts(t('buttons.clear'), name)}
        focusable={isReachable}
        onPress={onPress}
        style={[{ backgroundColor: neutral.level3 }, style]}
        testID={testID}
      />
    </View>
  );
}

export function LockMark({ style, testID }: { readonly style?: StylePart; readonly testID?: string }) {
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  return (
    <View testID={testID} style={[styles.centred, viewStyle]}>
      <OrvikIcon name="lock-closed" color="tertiary" accessible={false} aria-hidden style={textStyle} />
    </View>
  );
}

export interface InputLayoutProps extends Omit<FrameProps, 'clearable'> {
  readonly showClearButton?: boolean;
  /** The clear button stays when the entry loses the focus. */
  readonly keepsClearButton?: boolean;
  readonly onClear?: () => void;
  readonly editable?: boolean;
  readonly readOnly?: boolean;
  readonly children: ReactNode;
  /** Below the row. */
  readonly footer?: ReactNode;
  readonly styles?: InputStyles;
  /** The entry's text: what stands beside it follows its size and colour. */
  readonly inputTextStyle?: StyleProp<TextStyle>;
}

export function InputLayout({
  prefix,
  suffix,
  suffixPosition = 'after-clear',
  showClearButton = false,
  keepsClearButton,
  onClear,
  editable = true,
  readOnly = false,
  children,
  footer,
  styles: parts = {},
  inputTextStyle,
  testID,
}: InputLayoutProps) {
  const { fontSize } = StyleSheet.flatten(inputTextStyle) ?? {};
  const textSize = fontSize && fontSize > 0 ? fontSize : FALLBACK_FONT_SIZE;
  const partId = (part: string) => testID && `${testID}-${part}`;
  // Words stand on the entry's line, controls beside the clear button.
  const isSuffixCentred = suffixPosition === 'before-clear' || isValidElement(suffix);
  const suffixAt = (position: string) =>
    suffixPosition === position ? (
      <InputAddon
        addon={suffix}
        customStyle={isSuffixCentred ? [parts.addonSuffix, styles.inLine] : parts.addonSuffix}
        inputTextStyle={inputTextStyle}
        testID={partId(position === 'before-clear' ? 'suffix-before' : 'suffix-after')}
      />
    ) : null;

  return (
    <View testID={testID} style={parts.layoutWrapper}>
      <View style={[styles.row, parts.layoutContainer]}>
        <View style={[styles.entry, parts.inputWrapper]}>
          <InputAddon
            addon={prefix}
            customStyle={parts.addonPrefix}
            inputTextStyle={inputTextStyle}
            testID={partId('prefix')}
          />
          {children}
          {suffixAt('before-clear')}
        </View>
        {showClearButton && onClear ? (
          <ClearButton
            onPress={onClear}
            isReachable={keepsClearButton}
            iconFontSize={textSize * CLEAR.icon}
            style={parts.clearButton}
            testID={partId('clear')}
          />
        ) : null}
        {!showClearButton && readOnly && editable ? <LockMark style={parts.lockMark} testID={partId('lock')} /> : null}
        {suffixAt('after-clear')}
      </View>
      {footer}
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  inLine: { top: 0 },
  row: { flexDirection: 'row', alignItems: 'center' },
  entry: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 },
});

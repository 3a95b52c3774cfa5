/**
 * The card of every dialog: who speaks where it isn't the app, an icon, a title and a message, which scroll
 * when they are long, whatever the caller adds, and the buttons. It is shown in a modal, which gives it the way to close.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { GlassSurface } from './GlassSurface';

const LEAST_WIDTH = 260;
const SHARE_OF_WIDTH = 0.8;
const SHARE_OF_HEIGHT = 0.6;
/** On a small phone its share leaves no room for the text between an icon and the buttons. */
const LEAST_ROOM = 400;
const MOST_OF_HEIGHT = 0.9;
/** More buttons than this, or longer ones than there is room for, stand one under the other. */
const BUTTONS_IN_A_ROW = 2;
/** Of the window's width, for each letter of a button that has another one beside it. */
const ROOM_FOR_A_LETTER = 30;
const SYSTEM_FONT = 'System';
const LINE_HEIGHT = 1.4;

export interface DialogButton extends OrvikButtonProps {
  readonly title: string;
}

/** A condition from outside: its first true value is told, and may close the dialog. */
export interface StateSubscription {
  readonly subscribe: (tell: (isValid: boolean) => void) => (() => void) | { remove(): void };
  readonly onStateValid?: () => void;
  readonly autoCloseOnValid?: boolean;
}

export interface DialogProps {
  readonly icon?: IconDescription;
  readonly title?: string;
  readonly message?: string;
  readonly children?: ReactNode;
  readonly buttons?: readonly DialogButton[];
  readonly onClose?: () => void;
  readonly style?: StyleProp<ViewStyle>;
  readonly titleStyle?: StyleProp<TextStyle>;
  readonly messageStyle?: StyleProp<TextStyle>;
  readonly stateSubscription?: StateSubscription;
}

export function Dialog({
  icon,
  title,
  message,
  children,
  buttons = [],
  onClose,
  style,
  titleStyle,
  messageStyle,
  stateSubscription,
}: DialogProps) {
  const { t } = useTranslation();
  const { spacing, fontSize, borderRadius, shadow } = useTheme();
  const window = useWindowSize();
  useStateSubscription(stateSubscription, onClose);

  const isColumn =
    buttons.length > BUTTONS_IN_A_ROW ||
    buttons.some((button) => button.title.length * ROOM_FOR_A_LETTER > window.width);
  return (
    <View
      style={[
        {
          // Zoomed in, a browser's window can be narrower than that.
          width: Math.min(Math.max(LEAST_WIDTH, window.width * SHARE_OF_WIDTH), window.width - 2 * spacing.sm),
          maxHeight: Math.max(window.height * SHARE_OF_HEIGHT, Math.min(LEAST_ROOM, window.height * MOST_OF_HEIGHT)),
          paddingTop: spacing.xxl,
          paddingHorizontal: spacing.xl,
          paddingBottom: spacing.xl,
          gap: spacing.md,
        },
        shadowStyle(shadow.primary),
        style,
      ]}
    >
      <GlassSurface borderRadius={borderRadius.xxl} />
      <Speaker style={{ marginTop: -spacing.xxl, marginHorizontal: -spacing.xl, paddingTop: spacing.md }} />
      {icon ? <OrvikIcon size="display4" {...icon} style={[styles.centered, icon.style]} /> : null}
      {title || message || children ? (
        <ScrollArea>
          {title ? (
            <OrvikText
              accessibilityRole="header"
              size="body2"
              weight="bold"
              fontFamily={SYSTEM_FONT}
              style={[styles.text, Boolean(message || children) && { marginBottom: spacing.md }, titleStyle]}
            >
              {title}
            </OrvikText>
          ) : null}
          {message ? (
            <OrvikText
              size="caption2"
              color="secondary"
              fontFamily={SYSTEM_FONT}
              style={[styles.text, { lineHeight: fontSize.caption2 * LINE_HEIGHT }, messageStyle]}
            >
              {message}
            </OrvikText>
          ) : null}
          {children}
        </ScrollArea>
      ) : null}
      {buttons.length > 0 || onClose ? (
        <View style={[isColumn ? styles.column : styles.row, { gap: spacing.md, marginTop: spacing.sm }]}>
          {Object.entries(buttons).map(([place, button]) => (
            <OrvikButton
              key={place}
              size="sm"
              {...button}
              color={button.color ?? 'secondary'}
              style={[!isColumn && [styles.share, { paddingHorizontal: spacing.sm }], button.style]}
            />
          ))}
          {buttons.length === 0 && onClose ? (
            <OrvikButton
              variant="outline"
              color="info"
              size="sm"
              title={t('buttons.ok')}
              onPress={onClose}
              style={styles.share}
            />
          ) : null}
        </View>
      ) : null}
    </View>
  );
}

function useStateSubscription(subscription: StateSubscription | undefined, onClose: (() => void) | undefined): void {
  const isMet = useRef(false);
  useEffect(() => {
    if (!subscription) return;
    const end = subscription.subscribe((isValid) => {
      if (!isValid || isMet.current) return;
      isMet.current = true;
      subscription.onStateValid?.();
      if (subscription.autoCloseOnValid) onClose?.();
    });
    return typeof end === 'function' ? end : () => end.remove();
  }, [subscription, onClose]);
}

/** As tall as its content while the card has room for it; only then it can be scrolled. */
function ScrollArea({ children }: { readonly children: ReactNode }) {
  const [height, setHeight] = useState(0);
  const [contentHeight, setContentHeight] = useState(0);
  const scrolls = height > 0 && contentHeight > height;
  return (
    <ScrollView
      scrollEnabled={scrolls}
      showsVerticalScrollIndicator={scrolls}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height)}
      onContentSizeChange={(_, next) => setContentHeight(next)}
      style={styles.scrollArea}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  centered: { alignSelf: 'center' },
  text: { textAlign: 'center' },
  row: { flexDirection: 'row' },
  column: { flexDirection: 'column' },
  share: { flex: 1 },
  scrollArea: { flexGrow: 0, flexShrink: 1 },
});

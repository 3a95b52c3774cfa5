/** Who has written, when, and what people can do with it at once. */
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Message, MessageKind } from '@/data/records/message';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastColor } from '@/shared/ui/theme/colors';
import { EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { shareMessage, toggleLike } from '../showMessage';
import { formatRelativeDate } from './relativeDate';

interface CardFooterProps {
  readonly message: Message;
  readonly brandLogo?: string | null;
  readonly ground?: string;
  readonly canShare: boolean;
  readonly showBrandHeader: boolean;
  readonly showTimestamp: boolean;
}

const BEATS = [
  [1.35, 85],
  [0.9, 85],
  [1.2, 75],
  [1, 105],
] as const;

export function CardFooter(props: CardFooterProps) {
  const { message, brandLogo, ground, canShare, showBrandHeader, showTimestamp } = props;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { sender, when, createdAt, kind, _liked: isLiked } = message;
  const subject = translateEntity(message, 'subject')?.trim();
  const own = ground ? getContrastColor(ground) : undefined;
  const name = sender?.name ?? '';
  return (
    <View
      style={[
        styles.footer,
        { backgroundColor: ground, gap: spacing.md, paddingLeft: spacing.md, paddingRight: spacing.xs },
      ]}
    >
      {showBrandHeader && (sender?.logo || brandLogo || name) ? (
        <View aria-hidden>
          <Avatar size={36} source={sender?.logo || brandLogo} text={name} />
        </View>
      ) : null}
      <View style={styles.words}>
        {subject ? (
          <OrvikText size="body1" weight="bold" color={own ?? 'primary'} numberOfLines={1}>
            {subject}
          </OrvikText>
        ) : null}
        {showTimestamp ? (
          <OrvikText size="tip2" color={own ?? 'secondary'} numberOfLines={1}>
            {formatRelativeDate(when?.sent ?? createdAt)}
          </OrvikText>
        ) : null}
      </View>
      <View style={styles.buttons}>
        {kind === MessageKind.RECEIPT ? null : (
          <LikeButton isLiked={isLiked === true} color={own} onPress={() => toggleLike(message)} />
        )}
        {canShare ? (
          <IconButton
            variant="clear"
            size={BUTTON}
            hitSlop={0}
            icon={{ name: 'ios_share', type: 'material', size: 18, style: { color: own ?? colors.text.secondary } }}
            accessibilityLabel={t('browser.share')}
            onPress={() => shareMessage(message)}
          />
        ) : null}
      </View>
    </View>
  );
}

const BUTTON = 44;

interface LikeButtonProps {
  readonly isLiked: boolean;
  readonly color?: string;
  readonly onPress: () => void;
}

function LikeButton({ isLiked, color, onPress }: LikeButtonProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const shown = isLiked ? colors.semantic.error.main : (color ?? colors.text.secondary);
  const scale = useSharedValue(1);
  const beat = () => {
    const steps = BEATS.map(([to, duration]) => withTiming(to, { duration, easing: EASING_SYMMETRIC }));
    scale.value = withSequence(...steps);
  };
  const beating = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <Animated.View style={beating}>
      <IconButton
        variant="clear"
        size={BUTTON}
        hitSlop={0}
        icon={{ name: isLiked ? 'heart' : 'heart-outline', size: 22, style: { color: shown } }}
        accessibilityLabel={t('message.like')}
        accessibilityState={{ selected: isLiked }}
        onPress={() => {
          if (!isLiked) beat();
          onPress();
        }}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  footer: { flexDirection: 'row', alignItems: 'center', minHeight: 64 },
  words: { flex: 1, gap: 2 },
  buttons: { flexDirection: 'row' },
});

/** Who has written, when, and what people can do with it at once. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';
import { listTexts } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Message, MessageKind } from '@/data/records/message';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastColor } from '@/shared/ui/theme/colors';
import { EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { shareMessage, useMessageReactions } from '../screen/showMessage';
import { formatRelativeDate } from './relativeDate';
import { getFirstLetter, stringToColor } from './senderSign';

interface CardFooterProps {
  readonly message: Message;
  readonly brandLogo?: string | null;
  readonly brandColor?: string | null;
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
  const { message, brandLogo, brandColor, ground, canShare, showBrandHeader, showTimestamp } = props;
  const { t } = useTranslation();
  const { colors, spacing, isNarrow } = useTheme();
  const { id, sender, when, createdAt, kind } = message;
  const subject = translateEntity(message, 'subject')?.trim();
  const own = ground ? getContrastColor(ground) : undefined;
  const name = sender?.name?.trim() ?? '';
  const logo = sender?.logo || brandLogo;
  const hasSender = showBrandHeader && Boolean(logo || name);
  return (
    <View
      style={[
        styles.footer,
        { backgroundColor: ground, gap: spacing.md, paddingLeft: spacing.md, paddingRight: spacing.xs },
        { paddingVertical: spacing.sm },
        isNarrow && styles.wrapped,
      ]}
    >
      {hasSender && !isNarrow ? (
        <Sender logo={logo} name={name} color={brandColor?.trim() || stringToColor(name)} />
      ) : null}
      <View style={[styles.words, isNarrow && styles.readable]}>
        {subject ? (
          <OrvikText size="body1" weight="bold" color={own ?? 'primary'} numberOfLines={isNarrow ? 4 : 3}>
            {subject}
          </OrvikText>
        ) : null}
        {showTimestamp ? (
          <View style={styles.time}>
            {hasSender || subject ? null : (
              <OrvikIcon name="schedule" type="material" size={14} color={own ?? 'tertiary'} accessible={false} />
            )}
            <OrvikText size="tip2" color={own ?? 'secondary'} numberOfLines={1}>
              {formatRelativeDate(when?.sent ?? createdAt)}
            </OrvikText>
          </View>
        ) : null}
      </View>
      <View style={styles.buttons}>
        {kind === MessageKind.RECEIPT ? null : <LikeButton messageId={id} subject={subject} color={own} />}
        {canShare ? (
          <IconButton
            variant="clear"
            size={BUTTON}
            hitSlop={0}
            icon={{ name: 'share', size: 'body1', style: { color: own ?? colors.text.secondary } }}
            accessibilityLabel={listTexts(t('browser.share'), subject)}
            onPress={() => shareMessage(message)}
          />
        ) : null}
      </View>
    </View>
  );
}

interface SenderProps {
  readonly logo?: string | null;
  readonly name: string;
  readonly color: string;
}

/** By the logo, or by the first letter of the name when there is none to be had. */
function Sender({ logo, name, color }: SenderProps) {
  const [lost, setLost] = useState<string>();
  const disc = { width: AVATAR, height: AVATAR, borderRadius: AVATAR / 2 };
  return (
    <View aria-hidden style={[styles.sender, disc, (!logo || logo === lost) && { backgroundColor: color }]}>
      {logo && logo !== lost ? (
        <CachedImage
          source={{ uri: logo }}
          placeholder={IMAGES.AVATAR_UNKNOWN}
          style={disc}
          onError={() => setLost(logo)}
        />
      ) : (
        <OrvikText size="caption2" weight="bold" color={getContrastColor(color)} allowFontScaling={false}>
          {getFirstLetter(name)}
        </OrvikText>
      )}
    </View>
  );
}

const AVATAR = 32;
const BUTTON = 44;

interface LikeButtonProps {
  readonly messageId: string;
  readonly subject?: string;
  readonly color?: string;
}

function LikeButton({ messageId, subject, color }: LikeButtonProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const scale = useSharedValue(1);
  const beat = () => {
    const steps = BEATS.map(([to, duration]) => withTiming(to, { duration, easing: EASING_SYMMETRIC }));
    scale.value = withSequence(...steps);
  };
  const { isLiked, isDisliked, handleLike } = useMessageReactions(messageId, { onLikeAnimation: beat });
  const style = { color: isLiked ? chosenColor(colors) : (color ?? colors.text.secondary) };
  const beating = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <Animated.View style={beating}>
      <IconButton
        variant="clear"
        size={BUTTON}
        hitSlop={0}
        icon={{
          name: isDisliked ? 'thumb_down' : isLiked ? 'thumb_up' : 'thumb_up_off_alt',
          type: 'material',
          size: 20,
          style,
        }}
        accessibilityLabel={listTexts(t(isDisliked ? 'message.disliked' : 'message.like'), subject)}
        accessibilityState={{ selected: isLiked }}
        onPress={handleLike}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  /** The buttons stand below the words. */
  wrapped: { flexWrap: 'wrap', justifyContent: 'flex-end' },
  readable: { minWidth: 130 },
  footer: { flexDirection: 'row', alignItems: 'center', minHeight: 64 },
  words: { flex: 1, gap: 2 },
  time: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  sender: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  buttons: { flexDirection: 'row' },
});

/** A message as a card in a feed: its cover above, whose it is below. A tap opens what is behind it. */
import { memo, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { isVideoUrl } from '@/core/files/fileTypes';
import { listTexts } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useMessage } from '@/data/hooks/messages';
import { type Message, MessageKind } from '@/data/records/message';
import { ShareMode } from '@/data/records/person/sharing';
import type { Stored } from '@/platform/database/types';
import { MovingPicture } from '@/platform/video';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { isMotionReduced } from '@/shared/ui/motion/reducedMotion';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardFooter } from './cover/CardFooter';
import { CoverPage } from './cover/CoverPage';
import { coverLookOf } from './cover/coverLook';
import { showMessage } from './screen/showMessage';

interface MessageCoverCardProps {
  readonly messageId: string;
  /** With the message's own cover over its picture, or the picture alone. */
  readonly renderMode?: 'image' | 'webview';
  /** Without the words below. */
  readonly compact?: boolean;
  readonly webviewDebuggingEnabled?: boolean;
  readonly onTap?: (messageId: string) => void;
  readonly showBrandHeader?: boolean;
  readonly showTimestamp?: boolean;
  /** By itself the window's. */
  readonly effectiveWidth?: number;
  /** Films rest, for instance out of sight. */
  readonly paused?: boolean;
}

export const MessageCoverCard = memo(function MessageCoverCard(props: MessageCoverCardProps) {
  const message = useMessage(props.messageId);
  return message && <Card {...props} message={message} />;
});
MessageCoverCard.displayName = 'MessageCoverCard';

function Card(props: MessageCoverCardProps & { readonly message: Stored<Message> }) {
  const { message, renderMode = 'image', compact = false, onTap, paused = false } = props;
  const { showBrandHeader = true, showTimestamp = true, webviewDebuggingEnabled } = props;
  const { t } = useTranslation();
  const { colors, borderRadius, shadow, mode } = useTheme();
  const window = useWindowSize();
  const width = props.effectiveWidth ?? window.width;
  const { height, ground, footerGround } = coverLookOf(message, width, mode);
  const card = useCard(message.cardId, ['masterId', 'shareModes']);
  const brand = useCardMaster(card?.masterId, ['brand'])?.brand;
  const logo = brand?.logos[0];
  const [isLive, setLive] = useState(false);

  const isDiscover = message.kind === MessageKind.DISCOVER;
  const canShare =
    message.kind !== MessageKind.RECEIPT && (isDiscover || Boolean(card?.shareModes?.includes(ShareMode.INVITE)));
  const cardView = useRef<View>(null);
  const touch = useTouchFeedback({
    enableHaptic: false,
    enableFrameMeasurement: false,
    onPress: () => {
      cardView.current?.measureInWindow((x, y, wide, high) =>
        showMessage(message, { x, y, width: wide, height: high }),
      );
      onTap?.(message.id);
    },
  });
  const hasOwnCover = renderMode === 'webview';
  const isUnread = hasOwnCover && !message.when?.viewed;
  const subject = translateEntity(message, 'subject')?.trim() || t('widgets.message_one');
  // A feed has articles of many brands, and their logos are pictures.
  const writer = isDiscover && message.sender?.name?.trim();
  const label = listTexts(isUnread ? t('message.unread', { subject }) : subject, writer);
  const area = { height, backgroundColor: ground ?? colors.background.tertiary };
  const cover = (
    <>
      <Preview preview={message.preview} isAlone={!hasOwnCover} isPaused={paused || isLive || isMotionReduced()} />
      {hasOwnCover && message.cover?.html ? (
        <CoverPage message={message} width={width} isDebuggable={webviewDebuggingEnabled} onLive={setLive} />
      ) : null}
      {isUnread ? (
        <OrvikBadge color="info" size="xxs" style={[styles.mark, { borderColor: colors.background.primary }]} />
      ) : null}
    </>
  );
  return (
    <Animated.View
      style={[shadowStyle(shadow.tertiary), { width, borderRadius: borderRadius.xl }, touch.animatedStyle]}
    >
      <View
        ref={cardView}
        style={[styles.card, { borderRadius: borderRadius.xl, backgroundColor: colors.background.grouped }]}
      >
        {message.body?.html ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={label}
            onPressIn={touch.handlePressIn}
            onPressOut={touch.handlePressOut}
            onPress={touch.handlePress}
            style={area}
          >
            {cover}
          </Pressable>
        ) : (
          <View accessible role="img" accessibilityLabel={label} style={area}>
            {cover}
          </View>
        )}
        {compact ? null : (
          <CardFooter
            message={message}
            brandLogo={logo?.thumbnail || logo?.front}
            brandColor={brand?.color}
            ground={footerGround}
            canShare={canShare}
            showBrandHeader={showBrandHeader}
            showTimestamp={showTimestamp}
          />
        )}
      </View>
    </Animated.View>
  );
}

interface PreviewProps {
  readonly preview: string | null;
  /** Nothing else will come in its place. */
  readonly isAlone: boolean;
  readonly isPaused: boolean;
}

function Preview({ preview, isAlone, isPaused }: PreviewProps) {
  if (!preview && !isAlone) return null;
  if (preview && isVideoUrl(preview))
    return <MovingPicture uri={preview} isPaused={isPaused} style={StyleSheet.absoluteFill} />;
  return (
    <CachedImage
      source={{ uri: preview }}
      placeholder={IMAGES.MESSAGE_COVER}
      loadingPlaceholder={null}
      transition="fade"
      style={StyleSheet.absoluteFill}
    />
  );
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  mark: { position: 'absolute', top: 14, right: 14, width: 14, height: 14, borderRadius: 7, borderWidth: 2 },
});

/** A card, an offer or stamps that have come, in a pop-up in the middle of the screen. */
import { type Ref, useImperativeHandle, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCardBorderRadius, getCardDetailTargetRect } from '@/cards/cardGeometry';
import { openCard } from '@/cards/openCard';
import { useCardRenderData } from '@/cards/useCardRenderData';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { happened } from '@/core/time/happened';
import { BlurView } from '@/platform/blur';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { useSharedElementSource } from '@/shared/ui/morph/useSharedElementSource';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import {
  FIXED_POSITION,
  getBackdropBlurType,
  getModalCardSize,
  getModalWidth,
  MODAL_BACKDROP_COLOR,
  MODAL_BACKDROP_OPACITY,
  MODAL_BORDER_RADIUS_KEY,
  MODAL_MARGIN_KEY,
} from '@/shared/ui/theme/layout';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { GiftPicture, PopUpCard, PopUpPicture, PopUpStamps } from './contents';
import type { PopUp, PopUpButton } from './popUp';
import { usePopUpMotion } from './usePopUpMotion';

const EMITTER = 'EngageZarbo';
/** What has just come needs no time. */
const JUST_NOW_MS = 60_000;

export interface PopUpHandle {
  /** What the phone's way back does. */
  readonly goBack: () => void;
}

interface EngageZarboProps {
  readonly ref?: Ref<PopUpHandle>;
  /** What screen readers call it. */
  readonly 'aria-label'?: string;
  readonly popUp: PopUp;
  /** From now on only the answer counts. */
  readonly onAnswer: () => void;
  /** Comes from the modal. */
  readonly onClose: () => void;
}

export function EngageZarbo({ popUp, ...given }: EngageZarboProps) {
  const { mode } = useTheme();
  const { panelStyle, backdropStyle, leave } = usePopUpMotion();
  return (
    <View style={FIXED_POSITION}>
      <Animated.View style={[FIXED_POSITION, backdropStyle]}>
        <BlurView
          blurType={getBackdropBlurType(mode)}
          blurAmount={10}
          overlayColor={applyOpacity(MODAL_BACKDROP_COLOR, MODAL_BACKDROP_OPACITY)}
          style={FIXED_POSITION}
        />
      </Animated.View>
      <BrandTheme masterId={popUp.masterId ?? ''} brand={popUp.brandStyle} themeMode={mode}>
        <Animated.View pointerEvents="box-none" style={[FIXED_POSITION, styles.centre, panelStyle]}>
          <Panel popUp={popUp} leave={leave} {...given} />
        </Animated.View>
      </BrandTheme>
    </View>
  );
}

interface PanelProps extends EngageZarboProps {
  readonly leave: () => Promise<void>;
}

function Panel({ ref, popUp, leave, onAnswer, onClose }: PanelProps) {
  const { kind, contentId = '', picture, amount, buttons } = popUp;
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, shadow } = useTheme();
  const theme = useTheme();
  const window = useWindowSize();
  const { top, bottom } = useSafeAreaInsets();
  const width = getModalWidth(window.width, spacing[MODAL_MARGIN_KEY]);
  const inner = getModalCardSize(width, spacing.xl);
  const { renderData } = useCardRenderData(kind === 'card' ? contentId : undefined, false);
  const source = useSharedElementSource(contentId);

  const isAnswered = useRef(false);
  const answer = async ({ onPress, leadsTo }: PopUpButton): Promise<void> => {
    if (isAnswered.current) return;
    isAnswered.current = true;
    onAnswer();
    await leave();
    onClose();
    await onPress();
    if (leadsTo) globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, leadsTo, EMITTER);
  };
  /** The card flies to its place on its own screen. */
  const fly = (button: PopUpButton, data: NonNullable<typeof renderData>): void => {
    const navigate = (): void => {
      openCard(contentId);
      void answer({ ...button, leadsTo: undefined });
    };
    activateForwardMorph({
      id: contentId,
      element: { elementType: 'card', payload: { data } },
      source,
      borderRadius: getCardBorderRadius(inner),
      targetRect: getCardDetailTargetRect(window, top, theme, data.image),
      readyStrategy: 'immediate',
      navigate,
    });
  };
  const [main, other] = buttons;
  const press = (button: PopUpButton): unknown =>
    renderData && button === main && button.leadsTo ? fly(button, renderData) : answer(button);
  useImperativeHandle(ref, () => ({
    goBack: () => {
      const later = other ?? main;
      if (later) void answer(later);
    },
  }));

  return (
    <View
      style={[
        styles.panel,
        {
          width,
          maxHeight: window.height - top - bottom - spacing.lg,
          borderRadius: borderRadius[MODAL_BORDER_RADIUS_KEY],
          backgroundColor: colors.background.elevated,
        },
        shadowStyle(shadow.primary),
      ]}
    >
      <ScrollView
        alwaysBounceVertical={false}
        style={styles.shrinking}
        contentContainerStyle={{ padding: spacing.xl, gap: spacing.lg }}
      >
        <Context {...popUp} />
        <Title {...popUp} />
        <View style={styles.content}>
          {renderData ? (
            <PopUpCard data={renderData} width={inner} cardId={contentId} cardRef={source} />
          ) : kind === 'reward' ? (
            <PopUpStamps uri={picture} width={inner} amount={amount} />
          ) : (
            <PopUpPicture uri={picture} width={inner} amount={kind === 'offer' ? amount : 1} />
          )}
        </View>
      </ScrollView>
      <View style={{ gap: spacing.sm, paddingHorizontal: spacing.xl, paddingBottom: other ? spacing.sm : spacing.xl }}>
        <OrvikButton size="sm" title={main?.text ?? t('buttons.ok')} onPress={() => main && press(main)} />
        {other ? (
          <OrvikButton size="sm" variant="clear" color="secondary" title={other.text} onPress={() => answer(other)} />
        ) : null}
      </View>
    </View>
  );
}

const SHARED: Readonly<Record<PopUp['kind'], TranslationKey>> = {
  card: 'engagement.zarbo.sharedCard',
  offer: 'engagement.zarbo.sharedOffer',
  reward: 'engagement.zarbo.sharedStamps',
  other: 'engagement.zarbo.shared',
};

/** Whoever reads who shares what needs no title; what comes with joining is news. */
const saysAll = ({ sharer, welcomeOffer }: PopUp): boolean => sharer !== undefined && !welcomeOffer;

/** Who gives it, and when. */
function Context(popUp: PopUp) {
  const { kind, brand, sharer, issuedAt } = popUp;
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const isOld = issuedAt !== undefined && Date.now() - issuedAt.getTime() >= JUST_NOW_MS;
  const name = sharer ? t(SHARED[kind], { name: sharer.name }) : brand.name;
  if (!name) return null;
  return (
    <View style={[styles.row, { gap: spacing.md }]}>
      <Avatar
        size={sharer ? 'md' : 'xs'}
        source={(sharer ?? brand).imageUrl}
        text={(sharer ?? brand).name}
        accessibilityLabel=""
      />
      <View style={styles.fill}>
        <OrvikText
          size={sharer ? 'body2' : 'body1'}
          weight="bold"
          numberOfLines={3}
          accessibilityRole={saysAll(popUp) ? 'header' : undefined}
        >
          {name}
        </OrvikText>
        {isOld ? (
          <OrvikText size="tip2" color="secondary" numberOfLines={1}>
            {happened(issuedAt).humane()}
          </OrvikText>
        ) : null}
      </View>
    </View>
  );
}

function useTitle({ kind, title, amount, welcomeOffer }: PopUp): string {
  const { t } = useTranslation();
  if (title) return title;
  if (kind === 'card') return t(welcomeOffer?.name ? 'engagement.dialogs.joinAndGet' : 'engagement.dialogs.newCard');
  if (kind === 'offer') return t('engagement.dialogs.specialOffer', { count: amount });
  return kind === 'reward'
    ? t('engagement.dialogs.earnedStamps', { count: amount })
    : t('engagement.dialogs.notification');
}

function Title(popUp: PopUp) {
  const { spacing } = useTheme();
  const title = useTitle(popUp);
  if (saysAll(popUp)) return null;
  const gift = popUp.kind === 'card' ? popUp.welcomeOffer : undefined;
  const highlight = popUp.kind === 'card' ? gift?.name : popUp.value;
  const words = highlight ? (
    <View style={[styles.fill, { gap: spacing.xxs }]}>
      <OrvikText size="body2" weight="bold" numberOfLines={2}>
        {title}
      </OrvikText>
      <OrvikText size="heading3" weight="bold" color="brand" numberOfLines={2} accessibilityRole="header">
        {highlight}
      </OrvikText>
    </View>
  ) : (
    <OrvikText
      size="title2"
      weight="bold"
      numberOfLines={3}
      accessibilityRole="header"
      style={[styles.fill, !gift && styles.centred]}
    >
      {title}
    </OrvikText>
  );
  return (
    <View style={[styles.row, { gap: spacing.md }]}>
      {words}
      {gift?.imageUrl ? <GiftPicture uri={gift.imageUrl} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  centre: { alignItems: 'center', justifyContent: 'center' },
  panel: { overflow: 'hidden' },
  shrinking: { flexGrow: 0, flexShrink: 1 },
  content: { alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  centred: { textAlign: 'center' },
});

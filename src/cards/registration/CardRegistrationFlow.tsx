/**
 * Lets somebody join a brand, or register a card that the brand has sent them: the invitation, which
 * grows into the form, and the new card, which flies to its place. It covers the screen from its
 * first moment until it says that it is done.
 */
import { type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react';
import type { View } from 'react-native';
import { useAnimatedRef } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCardBorderRadius, getCardDetailTargetRect } from '@/cards/cardGeometry';
import type { CardRenderData } from '@/cards/face/types';
import { acceptSharedCard } from '@/cards/flow/acceptSharedCard';
import { PAGINATION_SIZE_KEY, PAGINATION_SIZE_SPACING_KEY } from '@/cards/images/CardImageSelector';
import { type MorphHandoff, useMorphHandoff } from '@/cards/registration/motion/useMorphHandoff';
import { useTranslation } from '@/core/i18n/useTranslation';
import { happened } from '@/core/time/happened';
import { useCard } from '@/data/hooks/cards';
import type { CardMasterImage } from '@/data/records/cards/cardMasterParts';
import { speak } from '@/platform/spoken';
import { useReattachOnResume } from '@/shared/ui/motion/useReattach';
import { BrandTheme, useDarkTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BrandStyle } from '@/shared/ui/theme/theme';
import { FlowCard } from './flow/FlowCard';
import { JoinSurface } from './flow/JoinSurface';
import { useFlowCard } from './flow/useFlowCard';
import { useInvitationView } from './flow/useInvitationView';
import { FORM_CARD_SCALE, type JoinLayout, useJoinLayout } from './flow/useJoinLayout';
import { type JoinStage, useJoinStages } from './flow/useJoinStages';
import { useLeaving } from './flow/useLeaving';
import { FormStage, type FormStageHandle } from './form/FormStage';
import type { RegistrationRequest } from './form/useRegistration';
import { useSharer } from './invitation/useSharer';
import type { WelcomeOffer } from './invitation/welcomeOffer';
import type { InvitationSharer, InvitingBrand } from './invitation/ZarboStage';
import { type ExpansionAnimation, useExpansionAnimation } from './motion/useExpansionAnimation';

export interface RegistrationFlowHandle {
  /** What the phone's way back does. */
  readonly goBack: () => void;
}

export interface CardRegistrationFlowProps extends RegistrationRequest {
  readonly ref?: Ref<RegistrationFlowHandle>;
  readonly visible: boolean;
  readonly brand: InvitingBrand;
  readonly brandStyle?: BrandStyle;
  readonly welcomeOffer?: WelcomeOffer;
  /** The brand's, for the statistics. */
  readonly memberCount?: number;
  /** The invitation unless given. */
  readonly initialStage?: JoinStage;
  /** The faces that the person may choose from. */
  readonly images?: readonly CardMasterImage[];
  readonly toAccept?: boolean;
  readonly sharer?: InvitationSharer;
  readonly cardData?: CardRenderData;
  /** Opens the card's screen. */
  readonly onComplete: (cardId: string) => void;
  /** The flow is done, however it ended. */
  readonly onDismiss: () => void;
}

/** Begins anew for another card, and when it is shown again. */
export function CardRegistrationFlow({ visible, ...flow }: CardRegistrationFlowProps) {
  return visible ? <Flow key={flow.cardId} {...flow} /> : null;
}

type FlowProps = Omit<CardRegistrationFlowProps, 'visible'>;

function Flow({ ref, initialStage = 'zarbo', ...flow }: FlowProps) {
  const { brand, brandStyle, welcomeOffer, sharer: friend, toAccept, images, onDismiss, ...request } = flow;
  const { masterId } = request;
  const sharer = useSharer(flow.cardId, friend);
  const sentAt = useCard(flow.cardId, ['when'])?.when?.issued;
  const [selectedImageIndex, setSelectedImageIndex] = useState(0);
  const { data, faces } = useFlowCard({ ...flow, selectedImageIndex });
  const hasChoice = faces.length > 1;
  const layout = useJoinLayout(useDotsHeight(hasChoice));
  const motion = useExpansionAnimation(initialStage === 'form');
  const { stage, isFormMounted, expand } = useJoinStages(motion, initialStage);
  const reattachTick = useReattachOnResume();
  const form = useRef<FormStageHandle>(null);
  const cardRef = useAnimatedRef<View>();
  const handoff = useFlowHandoff({ flow, motion, layout, data, cardRef, cardScale: hasChoice ? 1 : FORM_CARD_SCALE });
  const { decline, closeForm, isLeaving } = useLeaving({
    ...flow,
    motion,
    form,
    hasImageChange: selectedImageIndex > 0,
  });
  useImperativeHandle(ref, () => ({ goBack: () => (stage === 'form' ? void closeForm() : decline()) }));
  useInvitationView(flow, initialStage);

  const acceptFromFriend = async (): Promise<void> => {
    const answer = await acceptSharedCard(request.cardId);
    if (isLeaving()) return;
    if (answer === 'accepted') expand();
    else if (answer !== 'failed') motion.triggerExit(onDismiss);
  };
  const accept = (): void | Promise<void> => {
    // The panel takes taps until it is gone.
    if (isLeaving()) return;
    return sharer ? acceptFromFriend() : expand();
  };
  const chosenImage = images?.[selectedImageIndex];
  const look = { masterId, brand: brandStyle, themeMode: 'dark' } as const;
  const card = data && (
    <BrandTheme {...look}>
      <FlowCard
        {...{ stage, layout, data, faces, selectedImageIndex, cardRef }}
        canChoose={hasChoice && isFormMounted}
        onImageSelected={setSelectedImageIndex}
        style={handoff.cardStyle}
      />
    </BrandTheme>
  );
  return (
    <JoinSurface
      motion={motion}
      layout={layout}
      stage={stage}
      formBackground={useDarkTheme().colors.background.tertiary}
      reattachTick={reattachTick}
      card={card}
      invitation={
        initialStage === 'zarbo'
          ? {
              masterId,
              brand,
              brandStyle,
              welcomeOffer,
              sharer,
              toAccept,
              isSent: request.mode !== 'add',
              timestamp: sentAt ? happened(sentAt).fromNow() : undefined,
              onAccept: accept,
              onDecline: decline,
            }
          : undefined
      }
      form={
        isFormMounted ? (
          <BrandTheme {...look}>
            <FormStage
              ref={form}
              request={request}
              layout={layout}
              brandName={brand.name ?? ''}
              welcomeOffer={welcomeOffer}
              isJoining={request.mode === 'add' || (initialStage === 'zarbo' && !sharer)}
              chosenImage={
                selectedImageIndex > 0 && chosenImage ? { index: selectedImageIndex, image: chosenImage } : undefined
              }
              onClose={closeForm}
              isLeaving={isLeaving}
              onSuccess={handoff.handleFormSuccess}
              isPrimarySuccess={handoff.formTickVisible}
              reattachTick={reattachTick}
            />
          </BrandTheme>
        ) : undefined
      }
    />
  );
}

/** The dots under the faces. */
function useDotsHeight(hasChoice: boolean): number {
  const { size, spacing } = useTheme();
  return hasChoice ? size[PAGINATION_SIZE_KEY] + spacing[PAGINATION_SIZE_SPACING_KEY] : 0;
}

interface FlowHandoff extends Pick<MorphHandoff, 'cardRef' | 'cardScale'> {
  readonly flow: FlowProps;
  readonly motion: ExpansionAnimation;
  readonly layout: JoinLayout;
  readonly data: CardRenderData | undefined;
}

/** To the place that the card has on its own screen. */
function useFlowHandoff({ flow, motion, layout, data, cardRef, cardScale }: FlowHandoff) {
  const { top } = useSafeAreaInsets();
  const theme = useTheme();
  const { containerOpacity, backdropOpacity } = motion;
  const dissolving = useMemo(() => [containerOpacity, backdropOpacity], [containerOpacity, backdropOpacity]);
  const { t } = useTranslation();
  const { brand, onDismiss } = flow;
  return useMorphHandoff({
    ...flow,
    onDismiss: () => {
      // By then the card's screen has the focus, whose name would cut it short.
      if (brand.name) speak(t('card.registration.joined', { brand: brand.name }));
      onDismiss();
    },
    cardData: data,
    cardRef,
    cardScale,
    sourceRadius: getCardBorderRadius(layout.card.width),
    targetRect: getCardDetailTargetRect(layout.window, top, theme, data?.image),
    dissolving,
  });
}

/** What the screens of paid and free programs have in common: who may do what, and what is said otherwise. */
import type { ReactNode } from 'react';
import { getPolicyUrl } from '@/cards/cardForm';
import { openCard } from '@/cards/openCard';
import type { ProgramAction } from '@/cards/purchase/program/ProgramFooter';
import { ProgramScreen } from '@/cards/purchase/program/ProgramScreen';
import { saleRefusalText } from '@/cards/purchase/refusals';
import { usePriceFormat } from '@/cards/purchase/usePriceFormat';
import { refusalText } from '@/cards/services/refusals';
import { useTranslation } from '@/core/i18n/useTranslation';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CTAPresentment } from './presentment/ctaPresentment';
import type { usePresentment } from './presentment/usePresentment';

interface ProgramOfferProps {
  readonly offer: ReturnType<typeof usePresentment>;
  /** Joins or buys; asked only of people who may. */
  readonly onAccept: () => unknown;
  readonly isChosen?: boolean;
  /** Of what is chosen. */
  readonly price?: { readonly amount: number; readonly currency?: string };
  readonly isPaying: boolean;
  readonly failure?: string;
  readonly children?: ReactNode;
}

export function ProgramOffer({
  offer,
  onAccept,
  isChosen = true,
  price,
  isPaying,
  failure,
  children,
}: ProgramOfferProps) {
  const { t, currentLanguage } = useTranslation();
  const formatPrice = usePriceFormat();
  const { master, presentment, isCurrent, hasFailed, retry } = offer;

  const explain = ({ pendingReason }: CTAPresentment) =>
    showSystemDialog({
      title: t('cardLibrary.notEligibleTitle'),
      message: pendingReason ? refusalText(pendingReason) : t('err.card_not_qualify'),
    });

  const actionOf = (known: CTAPresentment): ProgramAction => {
    const { status, targetCardId, ctaText: title } = known;
    if (status === 'pending') return { title, onPress: () => explain(known) };
    if (status === 'active' && targetCardId) return { title, onPress: () => openCard(targetCardId) };
    // What was true before the person's cards changed sells nothing; the answer takes milliseconds.
    const accept = () => (isCurrent ? onAccept() : undefined);
    const sum = price?.amount ? formatPrice(price.amount, price.currency) : '';
    return {
      title: [title, sum].filter(Boolean).join(' · '),
      onPress: accept,
      isDisabled: !isChosen,
      isBusy: isPaying,
    };
  };

  const readMessage = (): string | undefined => {
    if (!master) return t('card.ended.gone');
    if (hasFailed) return t('cardLibrary.offerFailed');
    return failure ?? (presentment?.error && saleRefusalText(presentment.error));
  };

  const retrying: ProgramAction | undefined = hasFailed ? { title: t('buttons.retry'), onPress: retry } : undefined;
  const isForSale = presentment?.isPaid && presentment.status !== 'active';
  const terms = master && isForSale ? getPolicyUrl(master, currentLanguage) : undefined;
  return (
    <BrandTheme masterId={master?.id}>
      <ProgramScreen
        image={presentment?.heroImages[0]}
        logo={master?.brand?.logos[0]?.front || undefined}
        title={presentment?.title ?? ''}
        subtitle={presentment?.description}
        isReady={presentment !== undefined}
        action={presentment ? actionOf(presentment) : retrying}
        message={readMessage()}
        terms={terms}
      >
        {children}
      </ProgramScreen>
    </BrandTheme>
  );
}
